/*
 * Runs the game headless several times on one data folder to check that granted rewards survive a
 * sudden end or a full disk. Play copies the folder to a temporary one, lets the game run there
 * for a number of frames while it records and dismisses dialogs, and copies the files back before
 * the engine shuts down, so the next Play continues from the disk. Grant gives the rewards in the
 * first run. The list of shown dialogs and the count of error popups carry over from run to run.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Home;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shell;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>
/// The game is killed while it shows rewards, or the disk fills up. The next start continues from the data that was on the disk at that
/// moment.
/// </summary>
public sealed class RewardInterruptionTests : IDisposable
{
    /// <summary>Enough frames for all rewards to be seen, however long loading takes.</summary>
    const int UntilSeen = 200_000;

    /// <summary>
    /// Stands for the disk between two runs: Play reads it at the start and writes it back at the
    /// end. xUnit makes a new instance for each test case, so cases don't share it.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;

    /// <summary>Boxes and rewards, as the player saw them.</summary>
    readonly List<string> shown = [];
    int errorPopups;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// A record compares by value, so Assert.Equal fails as soon as one of the four amounts
    /// differs.
    /// </summary>
    sealed record Possessions(int Gems, int Songs, int Icons, int Skins);

    [Fact]
    public void Rewards_are_neither_lost_nor_given_twice_if_the_game_is_killed()
    {
        // With 0 frames the loop in Play never runs, so the rewards are given and saved, but no
        // dialog is recorded or dismissed.
        var (given, waiting) = Play(0, Grant);
        Assert.True(waiting > 6);
        // Each life is longer than the last, so the game dies at ever later moments and still gets
        // through in the end: 15 frames, then 15 * 5 / 4 + 5 = 23, then 33, then 46, in whole
        // numbers.
        for (var (frames, deaths) = (15, 0); waiting > 0; frames = frames * 5 / 4 + 5, deaths++)
        {
            Assert.True(deaths < 40, $"{waiting} things still wait to be shown.");
            var (now, left) = Play(frames);
            Assert.Equal(given, now);
            Assert.True(left <= waiting, "Something waits again that had been seen.");
            waiting = left;
        }
    }

    /// <summary>When there is space again on a disk that fills up while rewards are shown.</summary>
    public enum DiskSpace { Always, Soon, WhenThePlayerLeaves, AfterTheGameIsKilled }

    [Theory, InlineData(DiskSpace.Soon), InlineData(DiskSpace.WhenThePlayerLeaves), InlineData(DiskSpace.AfterTheGameIsKilled)]
    public void Rewards_are_neither_lost_nor_given_twice_if_the_disk_is_full(DiskSpace diskSpace)
    {
        var (given, _) = Play(0, Grant);
        var saved = Directory.CreateTempSubdirectory("kestrine-").FullName;
        Copy(folder, saved);
        Assert.Equal((given, 0), Play(UntilSeen));
        var usual = shown.ToList();
        Assert.Equal(5, usual.Count);
        // The usual run has marked the rewards as seen, so the earlier data must come back before
        // they can be shown again.
        Copy(saved, folder);
        Directory.Delete(saved, recursive: true);

        // Play fills and frees the disk at fixed counts of this list, so it must start empty.
        shown.Clear();
        Assert.Equal((given, 0), Play(UntilSeen, diskSpace: diskSpace));
        Assert.Equal(usual, shown);
        // The count is never reset, so this also proves that the earlier runs raised no error.
        Assert.Equal(1, errorPopups);

        shown.Clear();
        Assert.Equal((given, 0), Play(UntilSeen));
        // Rewards that couldn't be saved as seen are shown again.
        Assert.Equal(diskSpace == DiskSpace.AfterTheGameIsKilled, shown.Count > 0);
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
        foreach (var reward in rewards)
            system.AddRewardFromTemplate(reward, system.CreateTransaction(RewardSource.ClaimableReward), null).Complete();
        // The profile is only saved when a command is executed.
        session.Resolve<IMorvicClient>()!.Execute(new MarkTransactionStepSeen_MorvicAudit(root));
    }

    /// <returns>What the player owns according to the disk, and how many rewards they haven't seen yet.</returns>
    (Possessions Now, int Waiting) Play(int frames, Action<DiContainer>? begin = null, DiskSpace diskSpace = DiskSpace.Always)
    {
        // The game writes to this copy. The test's folder stays as it was unless the run gets as
        // far as copying back.
        var running = Directory.CreateTempSubdirectory("kestrine-").FullName;
        Copy(folder, running);
        using HeadlessPlatform platform = new(1080, 1920, dataFolder: running);
        Engine.Start(platform);
        try
        {
            Time.Step = 1 / 30.0;
            Vantor.Graphics.Drawing.IsOn = false;
            var session = GameStart.Begin();
            begin?.Invoke(session);
            session.Resolve<Signal<ShowPopupWithButtonsEvent>>()!.Add(_ => errorPopups++);
            session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
            var screens = session.Resolve<UIContainer>()!;
            // Frames are counted from the moment home is active, so loading doesn't use any of
            // them up.
            Eventually.Await(() => screens.GetScreen<PlaySongScreen>() is { State: ScreenState.Active }, Engine.Frame);
            List<UIDialog> open = [];
            for (var i = 0; i < frames; i++)
            {
                Engine.Frame();
                List<UIDialog> dialogs = [.. session.Resolve<GameCanvas>()!.DialogLayer.Object.GetAllInChildren<UIDialog>()
                    .Where(static dialog => dialog.State == ScreenState.Active)];
                shown.AddRange(dialogs.Except(open).Where(static dialog =>
                        dialog is OpenCaseFlow or GenericRewardScreen or CallingCardUnlockedDialog or EmoteUnlockedDialog)
                    .Select(static dialog => dialog.GetType().Name));
                open = dialogs;
                // The folder check keeps this from happening again in the next frame, when the
                // count may still be 1 but a file has taken the folder's place.
                if (diskSpace != DiskSpace.Always && shown.Count == 1 && Directory.Exists(running)) Fill(running);
                if (diskSpace == DiskSpace.Soon && shown.Count == 3 && File.Exists(running)) Free(running);
                // Runs with fewer frames don't stop early, since they have to end at the given
                // frame.
                if (frames == UntilSeen && dialogs.Count == 0 && !session.Resolve<UserTransactions>()!.GetAllUnseenSteps().Any()) break;
                foreach (var dialog in dialogs)
                    if (dialog is OpenCaseFlow flow) flow.Object.Get<PrizeShowControls>()!.Accept();
                    else if (dialog.CanClose()) dialog.Close();
            }
            var songs = session.Resolve<UserBeatmaps>()!.Songs.Count;
            Possessions now = new(
                session.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount, songs, session.Resolve<UserProfileIcons>()!.Data.owned.Count,
                session.Resolve<UserTrackSkins>()!.Data.owned.Count);
            var waiting = session.Resolve<UserTransactions>()!.GetAllUnseenSteps().Count();
            // Copying needs the real folder, which may still be moved away. What the game couldn't
            // write in the meantime is missing from it.
            if (File.Exists(running)) Free(running);
            if (diskSpace == DiskSpace.WhenThePlayerLeaves)
            {
                // With space available again, leaving gives the game one last chance to save.
                Engine.Quit();
                Engine.Frame();
            }
            // Copied before the shutdown below, so nothing that is written while shutting down
            // reaches the next run, just as if the game had been killed.
            Copy(running, folder);
            return (now, waiting);
        }
        finally
        {
            Engine.Shutdown();
            if (File.Exists(running)) Free(running);
            Directory.Delete(running, recursive: true);
        }
    }

    /// <summary>Replaces the data folder by a file, so that nothing can be written there.</summary>
    static void Fill(string running)
    {
        Directory.Move(running, running + ".away");
        File.WriteAllBytes(running, []);
    }

    static void Free(string running)
    {
        File.Delete(running);
        Directory.Move(running + ".away", running);
    }

    static void Copy(string from, string to)
    {
        foreach (var file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)), overwrite: true);
    }
}
