#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class CanvasGroup;
class Text;

/// The title screen's buttons and labels.
class TitleView final : public Kestrel::ViewBase<> {
public:
    void Initialize();

    /// Shows what stands before the picture, which has no texts until the common data is loaded.
    void Appear();
    void SetInteractable(bool isInteractable);
    void SetViewUserId(const std::string& viewUserId);
    void SetDisplayButton(bool isDisplayComicSiteButton);
    void SetBadgeNews(bool isBadge) { _newsNoticeObject->SetActive(isBadge); }

    Ref<Button> StartButton;
    Ref<Button> CacheClearButton;
    Ref<Button> TakeoverButton;
    Ref<Button> NewsButton;
    Ref<Button> SupportInquiryButton;
    Ref<Button> ComicSiteButton;
    /// It deletes the account's only key without a question, so it shows only once that key opens nothing.
    Ref<Button> DeleteUserDataButton;

private:
    Ref<CanvasGroup> _canvasGroup;
    Ref<CanvasGroup> _title;
    Ref<CanvasGroup> _tagline;
    Ref<Text> _versionText;
    Ref<Text> _viewUserIdText;
    Ref<Node> _newsNoticeObject;
    FIELDS(StartButton, CacheClearButton, TakeoverButton, NewsButton, SupportInquiryButton, ComicSiteButton,
           DeleteUserDataButton, _canvasGroup, _title, _tagline, _versionText, _viewUserIdText, _newsNoticeObject)
};

} // namespace Quor
