#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "masterdata/schema/chapters.h"

namespace Quor {

struct OpenChapterDialogParameter : DialogParameterBase {
    MasterData::Chapter Chapter;
};

/// Announces a chapter that has just been unlocked.
class OpenChapterDialogView final : public QuorDialogViewBase<OpenChapterDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/home/open_chapter_dialog";

    Stream<> OnClickCloseButton() const { return OnClickClose(); }
    /// Presents another chapter in the open dialog.
    void SetChapterData(MasterData::Chapter chapter);
    /// Fades the content out, ready for the next chapter.
    Task<> EndProduction();
};

} // namespace Quor
