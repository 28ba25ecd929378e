using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shuffle;

/// <summary>After a play, home moves on to the next song by itself, where the configuration and the player want that.</summary>
public sealed class AutoShuffle(
    ShufflePlayController shufflePlayController, MainMenuModel mainMenuModel, GameConfig gameConfig, FeatureFlags featureFlags,
    UserPlayerCustomisations playerCustomisations, UserTransactions userTransactions, Requirements requirements,
    FtueTriggersSystem lessons, RankBragRooster rankBragRooster, PlaySongScreenModel playSongScreenModel,
    HomePopups homePopups) : IHomePopup
{
    bool hasBeenHome;

    ShufflePlaySettings Settings => gameConfig.ShufflePlaySettings;

    public HomePopupOrder Order => HomePopupOrder.AutoShuffle;

    /// <summary>Always returns null, since no other popup has to wait for the shuffle.</summary>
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

    /// <summary>Whether the player has friends to whom they can brag about the song in focus.</summary>
    bool HasFriendsToTell => featureFlags.ShufflePlayNoAutoShuffleIfBragActive && playSongScreenModel.CurrentBeatmapTemplate is { } beatmap
        && rankBragRooster.Exist(beatmap.id, RankBragRooster.Kind.Brag);
}
