using Kestrine.Game.Social;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Conditions;

/// <summary>Checks whether the game is shown in one of the wanted languages.</summary>
sealed class RequireActiveLanguageHandle : PredicateHandle<RequireActiveLanguage>
{
    protected override bool IsMet(RequireActiveLanguage item) => !HasCurrent(item.ExcludedLanguages) && HasCurrent(item.ActiveLanguages);

    static bool HasCurrent(LanguageConfig[] languages) => languages.Any(static language => language?.transifexId == Lang.Language);
}

sealed class RequireAppStartupTypeHandle : PredicateHandle<RequireAppStartupType>
{
    protected override bool IsMet(RequireAppStartupType item)
    {
        var isThisType = AppProfile.GetStartUpTypeFromConfig(item.AppStartUpType) == AppProfile.AppStartupType;
        return isThisType ? !item.MustNotBeThisType : !item.MustBeThisType;
    }
}

/// <summary>Checks whether the song that is being played has any of the wanted kinds of notes.</summary>
sealed class RequireBeatmapHasInteractionTypeHandle(FeatureFlags featureFlags) : PredicateHandle<RequireBeatmapHasInteractionType>
{
    /// <summary>In seconds. Notes that begin closer together are played with two fingers.</summary>
    const double LongestGapOfDualTap = 0.05;

    protected override bool IsMet(RequireBeatmapHasInteractionType item) =>
        DiSceneContext.Current is { } play && play && play.Container.Resolve<GameInteractionController>() is { Interactions: var notes }
        && (item.requiresDualTap && HasDualTap(notes)
            || item.requiresDiagonalFlick && notes.Exists(IsDiagonalFlick)
            || item.InteractionType != GameInteractionType.Tap && notes.Exists(note => note.Info.InteractionType == item.InteractionType));

    static bool HasDualTap(List<Interaction> notes) => notes.Zip(notes.Skip(1)).Any(static pair =>
        Math.Abs(pair.Second.UnmodifiedHitZoneStartTime - pair.First.UnmodifiedHitZoneStartTime) < LongestGapOfDualTap);

    bool IsDiagonalFlick(Interaction note) =>
        note.HasFlick && !InteractionUtils.FlickDirectionIsVerticalOrHorizontal(note.Info.Data.GetSanitisedFlickDirection(featureFlags));
}

/// <summary>Checks whether the player has beaten a friend in the selected song, and hasn't told them about it yet.</summary>
sealed class RequireBragAvailableHandle : PredicateHandle<RequireBragAvailable>
{
    protected override bool IsMet(RequireBragAvailable item)
    {
        if (DiSceneContext.Current is not { } scene || !scene) return false;
        if (scene.Container.Resolve<BeatmapLeaderboardScreenController>() is not { } leaderboards
            || scene.Container.Resolve<PlaySongScreenModel>() is not { } home) return true;
        return home.CurrentBeatmapTemplate is { } beatmap && leaderboards.GetBeatmapFriendLeaderboardEntries(beatmap) is var rows
            && rows.Exists(static row => row.IsUser) && rows.Exists(static row => row.CanBragTo);
    }
}

/// <summary>Checks whether the box that is being opened offers the wanted cards.</summary>
sealed class RequireCardsInGachaBoxHandle(UIContainer screens) : PredicateHandle<RequireCardsInGachaBox>
{
    protected override bool IsMet(RequireCardsInGachaBox item) =>
        screens.GetScreen<OpenCaseFlow>() is { State: ScreenState.Active or ScreenState.TransitioningIn, CurrentBoxProvider: { } box }
        && box.CardOptions is { Count: > 0 } options
        && ComparisonUtils.Matches(item.hasOption, options.Count > 1)
        && (item.cards.Length == 0 || options.Exists(option => item.cards.Contains(option.card)));
}

sealed class RequireFriendsHandle(SocialPlayers socialPlayers) : PredicateHandle<RequireFriends>
{
    protected override bool IsMet(RequireFriends item) => ComparisonUtils.Compare(
        item.CountComparer, socialPlayers.GetNumOfFriendsWithType(includeGameFriends: true, includeFbFriends: true), item.FriendCount);
}

/// <summary>Checks whether all given UI elements are visible. Unknown ids count as invisible.</summary>
sealed class RequireTaggedUIHandle(FtueTaggedUis taggedUis) : PredicateHandle<RequireTaggedUI>
{
    protected override bool IsMet(RequireTaggedUI item) => item.requiredTriggerables_id.All(id => string.IsNullOrEmpty(id)
        || taggedUis.FindLastActiveElementById(id)?.FtueTaggableGameObject is { } shown && shown && shown.ActiveInHierarchy);
}
