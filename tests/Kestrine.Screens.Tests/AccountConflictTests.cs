/*
 * Shows the account conflict dialog on a stage with two logins and taps its buttons, to check that
 * a card opens a warning first and that the login is reported after "Yes".
 */
using Kestrine.Model.Accounts;
using Kestrine.Screens.Accounts;

namespace Kestrine.Screens.Tests;

public sealed class AccountConflictTests : IDisposable
{
    readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void An_account_is_chosen_only_after_its_warning_was_confirmed()
    {
        List<LoginBy> picked = [];
        var dialog = AccountConflictDialog.Show(
            stage.Container, [new() { type = LoginBy.VESKOR }, new() { type = LoginBy.FACEBOOK }], picked.Add)!;
        var (here, loses) = (dialog.Object.Find("Here")!, dialog.Object.Find("Loses")!);
        var cards = dialog.GetAllInChildren<AccountConflictUI>();

        Press(cards[0].Object, "Card");
        Assert.Equal((true, false), (here.Active, loses.Active));
        // "No" hides the warning but keeps the dialog open, so the other card can still be tapped.
        Press(here, "No");
        Assert.False(here.Active);
        Press(cards[1].Object, "Card");
        Assert.Empty(picked);
        Press(loses, "Yes");
        Assert.Equal([LoginBy.FACEBOOK], picked);
        Assert.True(dialog.IsDestroyed);
    }

    void Press(SceneObject within, string name)
    {
        // The frames pass before the lookup, so that buttons from the last tap's change are found.
        stage.Frames(2);
        stage.Tap(within.GetAllInChildren<UIButton>().First(button => button.Object.Name.StartsWith(name, StringComparison.Ordinal)));
    }
}
