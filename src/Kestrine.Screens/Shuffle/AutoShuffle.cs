using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shuffle;

/// <summary>Moves the home screen to the next song after a play, if the configuration and the player's settings allow this.</summary>
public sealed class AutoShuffle(
    ShufflePlayController shufflePlayController, MainMenuModel mainMenuModel, GameConfig gameConfig, FeatureFlags featureFlags,
    UserPlayerCustomisations playerCustomisations, UserTransactions userTransactions, Requirements requirements,
    FtueTriggersSystem lessons, RankBragRooster rankBragRooster, PlaySongScreenModel playSongScreenModel,
    HomePopups homePopups) : IHomePopup
{
    bool hasBeenHome;

    ShufflePlaySettings Settings => gameConfig.ShufflePlaySettings;

    public HomePopupOrder Order => HomePopupOrder.AutoShuffle;

    /// <summary>Starts the shuffle if it is due. Always returns null, since no other popup has to wait for it.</summary>
    public IEnumerator? TryShow()
    {
        var isDue = mainMenuModel.ComeFromRhythmGame
            || !hasBeenHome && requirements.IsRequirementsMet(Settings.AutoShuffleOnSessionStartRequirement);
        mainMenuModel.ComeFromRhythmGame = false;
        hasBeenHome = true;
        if (isDue && IsWanted && !HasPlayerOtherThingsToSee) shufflePlayController.AutoShuffle();
        return null;
    }

    bool IsWanted => featureFlags.ShufflePlayAutoShuffleEnabled && playerCustomisations.AutoShuffleEnabled
        && requirements.IsRequirementsMet(Settings.CanAutoShuffleFlagRequirement);

    bool HasPlayerOtherThingsToSee =>
        !homePopups.DisableVenueUnlockUI && userTransactions.GetUnseenSteps<VenueUnlockedTransactionStep>().Any() || HasFriendsToTell
        || lessons.HasAnyPopupsOrDialogEvents(FtueTriggerEventType.OnMainMenuActive);

    /// <summary>Whether the player can tell friends about their score in the current song.</summary>
    bool HasFriendsToTell => featureFlags.ShufflePlayNoAutoShuffleIfBragActive && playSongScreenModel.CurrentBeatmapTemplate is { } beatmap
        && rankBragRooster.Exist(beatmap.id, RankBragRooster.Kind.Brag);
}
