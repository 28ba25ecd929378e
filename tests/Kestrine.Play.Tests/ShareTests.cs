using Kestrine.Screens.Friends;
using Kestrine.Screens.Home;

namespace Kestrine.Play.Tests;

public sealed class ShareTests : OpenedGame
{
    [Fact]
    public void Players_see_the_card_with_their_score_before_they_share_it()
    {
        OpenMenus();
        var hasShared = false;
        var factory = SessionContext.Current!.Container.Resolve<VantorFactory>()!;
        factory.InstantiateUIDialog<ShareConfirmDialog>(Config.GameConfig.UIConfig.Screens.FriendShareScoreDialog, dialog =>
        {
            dialog!.Setup(Config.SongConfig.Beatmaps[0], new() { absoluteScore = 50_000, normalizedScore = 0.5 }, () => hasShared = true);
            dialog.Enter();
        });
        var dialog = Await<ShareConfirmDialog>();
        Assert.Contains(dialog.GetAllInChildren<TamberText>(), static text => text.Text == "50,000");
        Tap(dialog.Object.Find("Panel/Share")!.Get<UIButton>()!);
        Eventually.Await(() => dialog.State == ScreenState.Inactive, Engine.Frame);
        Assert.True(hasShared);
        Await<PlaySongScreen>();
    }

    [Fact]
    public void A_share_dialog_without_a_score_card_shows_the_list_entry_that_friends_will_see()
    {
        OpenMenus();
        Assets.Provide("test/feed_share", Vantor.Templates.Template.Parse("test/feed_share", """
            <Template id="test/feed_share" extends="screens/dialog">
              <ShareConfirmDialog shareSocialElement="#Row" selectButton="#Send" shareSentAnimation="#Sent"/>
              <FlowMotion id="Sent" Activation="Never"><Step Target="#Row" Duration="0.1"><Scale Scale="0.9"/></Step></FlowMotion>
              <Use template="screens/friends/share_row" name="Row" at="top"/>
              <Use template="controls/text_button" name="Send" at="center"/>
            </Template>
            """));
        var hasShared = false;
        SessionContext.Current!.Container.Resolve<VantorFactory>()!.InstantiateUIDialog<ShareConfirmDialog>(
            new VantorAsset { id = "test/feed_share" }, dialog =>
            {
                dialog!.Setup(Config.SongConfig.Beatmaps[0], new() { absoluteScore = 50_000 }, () => hasShared = true);
                dialog.Enter();
            });
        var dialog = Await<ShareConfirmDialog>();
        Assert.Contains(dialog.GetAllInChildren<TamberText>(), static text => text.Text == "50,000");
        Assert.False(dialog.Object.Find("Row/Like")!.Active);
        Tap(dialog.Object.Find("Send")!.Get<UIButton>()!);
        Eventually.Await(() => dialog.State == ScreenState.Inactive, Engine.Frame);
        Assert.True(hasShared);
    }

    [Fact]
    public void Elements_hidden_while_a_score_is_shared_are_visible_again_afterwards()
    {
        OpenMenus();
        var template = Vantor.Templates.Template.Parse("test/share", """
            <Template id="test/share" extends="screens/results/friend_share_score_dialog">
              <Set on="." ShareConfirmDialog.actualAnimateOut="#MakeWay"/>
              <FlowMotion id="MakeWay" Activation="Never">
                <Step Target="#Frill" Duration="0.1"><Fade Direction="OutTo" Alpha="0"/></Step>
              </FlowMotion>
              <Object name="Frill" at="fill"><CanvasGroup/></Object>
            </Template>
            """);
        Assets.Provide("test/share", template);
        SessionContext.Current!.Container.Resolve<VantorFactory>()!.InstantiateUIDialog<ShareConfirmDialog>(
            new VantorAsset { id = "test/share" }, dialog =>
            {
                dialog!.Setup(Config.SongConfig.Beatmaps[0], new() { absoluteScore = 50_000, normalizedScore = 0.5 }, null);
                dialog.Enter();
            });
        var dialog = Await<ShareConfirmDialog>();
        var frill = dialog.Object.Find("Frill")!.Get<CanvasGroup>()!;
        Tap(dialog.Object.Find("Panel/Share")!.Get<UIButton>()!);
        Eventually.Await(() => frill.Alpha == 0, Engine.Frame);
        Eventually.Await(() => dialog.State == ScreenState.Inactive, Engine.Frame);
        Assert.Equal(1, frill.Alpha);
        Assert.Equal(110, dialog.Object.Find("Panel/Card")!.Get<UIRect>()!.AnchoredPosition.Y);
    }
}
