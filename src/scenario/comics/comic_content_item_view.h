#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/schema/comics.h"

namespace Quor {

class RectTransform;
class Text;

struct ComicDataParameter {
    MasterData::Comic Comic;
    std::string Title;
};

/// One page of the reader, which can be enlarged and moved about.
class ComicContentItemView final : public Kestrel::ViewBase<ComicDataParameter> {
public:
    void Refresh(const ComicDataParameter& data) override;
    /// Loads the page's comic. A later load replaces one that is still waiting.
    Task<> CreateComic();

    float ComicSize() const;
    /// These two keep the page's edges from coming further in than the screen's.
    void SetComicSize(float size);
    void SetComicPosition(Vector2 moveDiff);
    void ResetRectTransform();

    /// Whether a refresh loads the comic.
    bool CanAutoRefreshItem = false;

private:
    void OnCreate() override;
    static Task<Ref<Node>> LoadComic(std::string name);
    Vector2 KeepComicMovableLimitPosition(Vector2 shift) const;

    Ref<RectTransform> _contentRoot;
    Ref<Text> _titleText;
    FIELDS(_contentRoot, _titleText)

    ComicDataParameter _cacheComicData;
    Ref<Node> _comicObj;
    CancellationSource _load;
    /// From the middle of the screen.
    Vector2 _restPosition;
    Vector2 _shift;
};

} // namespace Quor
