/*
 * Opens a mail dialog on a 5000-character letter with sixty attached items, taps the receive
 * button, and checks that the letter keeps a usable height.
 */
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/layout/rect_transform.h"
#include "outgame/achievements/mail/mail_detail_dialog.h"
#include "protocol/models/mail.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

using MailDetail = GameTest;

TEST_F(MailDetail, LeavesRoomForTheLetterAndTheButtonHoweverMuchItHolds) {
    constexpr int Coins = 100003;
    constexpr float FewLines = 150;
    const auto mail = MakeShared<Server::Models::MailObject>();
    mail->Body = std::string(5000, 'w');
    for (int count = 1; count <= 60; ++count) {
        mail->Items.push_back(Share(Server::Models::ItemObject{.ItemId = Coins, .ItemCount = count}));
    }
    const Task<bool> dialog =
        MailDetailDialogView::Show(mail, DateTime::Now(), [](SharedList<Mail>) -> Task<bool> { co_return false; });
    Tap("getItemButton");
    const auto letter = Inspection::Find("bodyText");
    ASSERT_TRUE(letter);
    // The scroll view is measured, not the text inside it, because the text's own height says
    // nothing about how much can be read at once.
    EXPECT_GT(letter->Target->GetComponentInParent<ScrollView>()->GetRect()->Size().y, FewLines);
}

} // namespace
} // namespace Quor
