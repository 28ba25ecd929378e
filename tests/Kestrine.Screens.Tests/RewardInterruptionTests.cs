using System.Diagnostics;
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Model.Player;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The game dies again and again while it shows rewards. Each time it goes on from what was on the disk at that moment.</summary>
public sealed class RewardInterruptionTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    sealed record Possessions(int Gems, int Songs, int Icons, int Skins);

    [Fact]
    public void Nothing_is_lost_or_given_twice()
    {
        var (given, waiting) = Play(0, Grant);
        Assert.True(waiting > 6);
        for (var (frames, deaths) = (15, 0); waiting > 0; frames = frames * 5 / 4 + 5, deaths++)
        {
            Assert.True(deaths < 40, $"{waiting} things still wait to be shown.");
            var (now, left) = Play(frames);
            Assert.Equal(given, now);
            Assert.True(left <= waiting, "Something waits again that had been seen.");
            waiting = left;
        }
    }

    static void Grant(DiContainer session)
    {
        var (system, root) = (session.Resolve<IRewardSystem>()!, Config.GameConfig.Root);
        BaseRewardTemplate[] rewards =
        [
            new CurrencyRewardTemplate(root) { Currency = Config.GameConfig.CommonCurrencies.HardCurrency, Amount = 20 },
            new GachaBoxRewardTemplate(root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song") },
            new GachaBoxRewardTemplate(root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song") },
            new ProfileIconRewardTemplate(root) { profileIcon = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons[^1] },
            new TrackSkinRewardTemplate(root) { trackSkin = Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[^1] },
            new CurrencyRewardTemplate(root) { Currency = Config.GameConfig.CommonCurrencies.HardCurrency, Amount = 30 },
        ];
        foreach (var reward in rewards) system.AddRewardFromTemplate(reward, system.CreateTransaction(RewardSource.ClaimableReward), null).Complete();
        // Commands are what is saved.
        session.Resolve<IMorvicClient>()!.Execute(new MarkTransactionStepSeen_MorvicAudit(root));
    }

    /// <returns>What the player has on the disk, and how many things they haven't seen.</returns>
    (Possessions Now, int Waiting) Play(int frames, Action<DiContainer>? begin = null)
    {
        var running = Directory.CreateTempSubdirectory("kestrine-").FullName;
        Copy(folder, running);
        using HeadlessPlatform platform = new(1080, 1920, dataFolder: running);
        Engine.Start(platform);
        try
        {
            Time.Step = 1 / 30.0;
            var session = GameStart.Begin();
            begin?.Invoke(session);
            session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
            var screens = session.Resolve<UIContainer>()!;
            for (var start = Stopwatch.GetTimestamp(); screens.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active }; Engine.Frame()) Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 30);
            for (var i = 0; i < frames; i++)
            {
                Engine.Frame();
                foreach (var dialog in session.Resolve<GameCanvas>()!.DialogLayer.Object.GetAllInChildren<UIDialog>().ToList())
                    if (dialog is OpenCaseFlow { State: ScreenState.Active } flow) flow.OnBackButton();
                    else if (dialog.CanClose()) dialog.Close();
            }
            var songs = session.Resolve<UserBeatmaps>()!.Songs.Count;
            Possessions now = new(session.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount, songs, session.Resolve<UserProfileIcons>()!.Data.owned.Count, session.Resolve<UserTrackSkins>()!.Data.owned.Count);
            var waiting = session.Resolve<UserTransactions>()!.GetAllUnseenSteps().Count();
            Copy(running, folder);
            return (now, waiting);
        }
        finally
        {
            Engine.Shutdown();
            Directory.Delete(running, recursive: true);
        }
    }

    static void Copy(string from, string to)
    {
        foreach (var file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)), overwrite: true);
    }
}
