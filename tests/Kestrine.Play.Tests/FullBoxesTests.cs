using Gallery.Play;
using Kestrine.Game.Commands;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;

namespace Kestrine.Play.Tests;

/// <summary>A game whose configuration forces players to open their boxes.</summary>
public sealed class FullBoxesTests : OpenedGame
{
    static DiContainer Session => SessionContext.Current!.Container;

    static void Press(UIScreen screen, string button) => Tap(screen.GetAllInChildren<UIButton>().First(found => found.Name == button));

    [Fact]
    public void Players_with_full_boxes_must_buy_a_pass_to_play_another_song()
    {
        // The results only offer another song after the player's first few songs. This removes that requirement.
        Array.Find(Config.GameConfig.FtueUiElements, static element =>
            element.uiElements.Contains("play-next"))!.showRequirement = null;
        var home = OpenMenus();
        HardGateConfig.Close(Session);
        Press(home, "Play");
        // If nothing is for sale, the home screen only points to the boxes.
        for (var i = 0; i < 60; i++) Engine.Frame();
        Assert.Same(home, Shown<Kestrine.Screens.Home.PlaySongScreen>());
        HardGateConfig.SellPass(Session);
        Press(Await<Kestrine.Screens.Home.PlaySongScreen>(), "Play");
        Press(Await<CampaignBoxesFullHardGateDialog>(), "Buy");
        // The home screen first shows how much time the pass gives.
        for (var i = 0; i < 60; i++) Engine.Frame();
        Press(Await<Kestrine.Screens.Home.PlaySongScreen>(), "Play");
        Await<RhythmGameIntroHUD>();

        // The pass expires during the song.
        var game = DiSceneContext.Current!.Container.Resolve<GameController>()!;
        Bot bot = new(DiSceneContext.Current.Container);
        Eventually.Await(() => game.CurrentState == GameControllerState.Playing, () =>
        {
            bot.Play();
            Engine.Frame();
        });
        Session.Resolve<IMorvicClient>()!.Execute(
            new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.SkipTime, value1 = 120 });
        game.GoStraightToResults();
        var results = Await<SongResultsScreen>();
        Assert.False(results.GetAllInChildren<ResultsFlowPlayNextSongElement>(true).Single().Object.Active);
        Press(results, "Retry");
        Press(Await<CampaignBoxesFullHardGateDialogRhythmGame>(), "Back");
        Assert.Same(results, Await<SongResultsScreen>());
        Press(results, "Retry");
        Press(Await<CampaignBoxesFullHardGateDialogRhythmGame>(), "Buy");
        Await<RhythmGameIntroHUD>();
        // The player is already using the new pass, so the home screen doesn't have to show it.
        Assert.Empty(Session.Resolve<UserTransactions>()!.GetUnseenSteps<BasicRewardTransactionStep>());
    }
}
