using Kestrine.Game.App;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Results;

namespace Kestrine.Play.Tests;

public sealed class ShareTests : OpenedGame
{
    [Fact]
    public void A_score_becomes_a_picture_that_the_player_can_find()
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
        var popup = Await<PopupScreen>();
        Assert.True(hasShared);
        Assert.Single(Directory.GetFiles(SharedPicture.Folder, "*.png"));
        Assert.Contains(popup.GetAllInChildren<TamberText>(), static text => text.Text.Contains(SharedPicture.Folder));
        Assert.Equal(1, Vantor.Graphics.Drawing.RenderScale);
        Await<PlaySongScreen>();
    }
}
