#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/models/fwd.h"

#include <functional>
#include <map>

namespace Quor {

class Button;
class Image;
class Text;
class TreasureBoxContentPresenter;
class TreasureBoxData;
class TreasureBoxLimitedView;

/// The shop tab's panel of one event, with its gachas. The tab clones it, and sets it up again at every rebuild.
class EventShopView final : public Kestrel::ViewBase<> {
public:
    /// `checkEvent` gives true when the event has ended. After the first call it only keeps the shop.
    void Initialize(Shared<Models::Shop> shop, std::function<Task<bool>()> checkEvent);
    void SetBanner(int id);
    void SetTitle(std::string text);
    void SetRewardRemainingText(const Models::Shop& shop);
    void SetChapterBuff();

    /// Reads the event's offers from the store. One that is no longer listed stays as it was.
    void Refresh();
    void ShowOffers();
    /// Null when the event has had none of that category.
    Shared<TreasureBoxData> OfferOf(int category) const;

    Shared<Models::Shop> Shop() const { return _shop; }
    /// The tab binds it.
    Ref<Quor::Button> Button() const { return _button; }

private:
    void SetGatch(Ref<TreasureBoxLimitedView> box);
    Task<> Play(Shared<TreasureBoxData> offer, int count);
    Task<> ShowOdds(std::string provideList);

    Ref<Quor::Button> _button;
    Ref<Image> _ticketIcon;
    Ref<Text> _titleText;
    Ref<Text> _limitText;
    OptionalRef<Text> _chapterBuffText;
    Ref<TreasureBoxLimitedView> _limitedTreasureBox;
    Ref<TreasureBoxLimitedView> _eventTreasureBox;
    Ref<TreasureBoxLimitedView> _rouletteEventTreasureBox;
    FIELDS(_button, _ticketIcon, _titleText, _limitText, _chapterBuffText, _limitedTreasureBox, _eventTreasureBox,
           _rouletteEventTreasureBox)

    Ref<TreasureBoxContentPresenter> _treasureBoxContentPresenter;
    Shared<Models::Shop> _shop;
    std::function<Task<bool>()> _checkEvent;
    /// By category.
    std::map<int, Shared<TreasureBoxData>> _offers;
};

} // namespace Quor
