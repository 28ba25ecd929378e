/*
 * Grants track skins and keeps the selections in UserTrackSkins filled in. Session start adds the
 * starting skins, then gives the default skin to genres without one and to an empty global
 * selection. A separate clean-up pass marks stale reward steps as seen and enforces genre limits.
 * The remaining methods decide whether the feature is unlocked and whether to introduce it to the
 * player.
 */
namespace Kestrine.Rules.Cosmetics;

/// <summary>Gives track skins, and makes sure that every genre has one selected.</summary>
public sealed class TrackSkinSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsTrackSkinConfig config = null!;
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly UserTransactions transactions = null!;
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    /// <summary>
    /// Only a true result lasts, for the lifetime of this instance; while false, the conditions are
    /// tested again at each call.
    /// </summary>
    bool cached_trackSkinFeatureIsUnlocked;

    public void Cmd_OnSessionStarted()
    {
        if (config.TrackSkinSettings is not { } settings) return;
        foreach (var skin in settings.startingTrackSkins) userTrackSkins.Cmd_AddUnlockedTrackSkin(skin);
        // Looks only at the genre's own entry: with the fallback on, a global skin would hide that
        // the genre has none. An entry whose skin is null also gets the default.
        foreach (var genre in settings.genres)
            if (genre != null && userTrackSkins.GetSelectedTrackSkinForGenre(genre, fallbackToGlobalSkin: false) == null)
                userTrackSkins.Cmd_SetTrackSkinForGenre(genre, settings.defaultSkin);
        // Drops entries for genres that the settings don't list: with genres 1 and 2 in the
        // settings, an entry for genre 3 goes.
        if (featureFlags.RemoveNullOrNonTrackedGenreSkinsFromProfile)
            userTrackSkins.Data.skinsSetToGenres.RemoveAll(
                set => set.genre == null || !Array.Exists(settings.genres, genre => genre?.id == set.genre_id));
        if (userTrackSkins.Data.globalSkin == null && settings.defaultSkin != null)
            userTrackSkins.Cmd_SetGlobalTrackSkin(settings.defaultSkin);
    }

    /// <summary>
    /// Marks rewards as seen if their skin has left the game, and replaces selected skins that aren't allowed for their genre.
    /// </summary>
    public void Cmd_SanitiseTrackSkins()
    {
        // While track skins are disabled, all of these steps are marked, even those whose skin
        // still exists.
        foreach (var step in transactions.GetSteps<TrackSkinUnlockedTransactionStep>().ToList())
            if (!featureFlags.TrackSkinsEnabled || step.TrackSkin == null) transactions.MarkTransactionStepSeen(step);
        var standard = userTrackSkins.GetDefaultTrackSkinTemplate();
        // An empty limit list fits any genre. A skin limited to genres 1 and 2 but set for genre 3
        // is replaced by the default. The loop runs over a copy, as the setter can add entries to
        // the list.
        foreach (var set in userTrackSkins.Data.skinsSetToGenres.ToList())
            if (set is { genre: { } genre, skin.genreLimits: { Length: > 0 } limits }
                && !Array.Exists(limits, limit => limit?.id == genre.id))
                userTrackSkins.Cmd_SetTrackSkinForGenre(genre, standard);
        // The global skin serves songs of any genre, so a skin with even one genre limit can't
        // hold that place.
        if (userTrackSkins.Data.globalSkin is { genreLimits.Length: > 0 }) userTrackSkins.Cmd_SetGlobalTrackSkin(standard);
    }

    public void Cmd_UnlockTrackSkin(
        LiveOpsTrackSkinTemplate trackSkinTemplate, Transaction? transaction, TransactionStep? parentStep, RewardSource rewardSource)
    {
        transaction?.AddStep(new TrackSkinUnlockedTransactionStep(gameConfig.Root, trackSkinTemplate.id), parentStep, rewardSource);
        userTrackSkins.Cmd_AddUnlockedTrackSkin(trackSkinTemplate);
        roosters.Cmd_Add(UserTrackSkins.GetNewRoosterQueryFor(trackSkinTemplate));
    }

    /// <summary>Caches the result as soon as it is true, so that the feature isn't locked again.</summary>
    public bool IsTrackSkinFeatureUnlocked() => cached_trackSkinFeatureIsUnlocked = cached_trackSkinFeatureIsUnlocked
        || featureFlags.TrackSkinsEnabled && config.TrackSkinSettings is { } settings
        && requirements.IsRequirementsMet(settings.unlockRequirement);

    /// <summary>
    /// The flag is tested first, so the requirements aren't evaluated for players who have already
    /// seen the introduction.
    /// </summary>
    public bool ShouldShowTrackSkinFeatureUnlockedFtue() =>
        !ftueFlags.IsFlagSet(gameConfig.CosmeticSettings.trackSkinUnlockSeenFlag) && IsTrackSkinFeatureUnlocked();
}
