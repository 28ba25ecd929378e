/*
 * Runs the start of a session as a fixed sequence in which a failed step ends the command with its
 * error. The request and the configuration are checked first, then the session is stored in the
 * profile and the feature flags are refreshed. After that come the name change, the localised
 * campaign, the account migration and the setup of the features. Analytics are reported between
 * these steps, and a final event tells listeners if the platform or base location differs from the
 * values captured at creation.
 */
namespace Kestrine.Rules.Session;

/// <summary>
/// Starts a session: records it in the profile, and lets every feature update its data there. The player's previous platform and location
/// are read when the command is created, since the request's data then replaces them in the profile.
/// </summary>
sealed class StartMorvicSessionCommand(
    MyProfileTO profileTO, IMorvicPlayerData playerData, GameConfig gameConfig, SongConfig songConfig, FeatureFlags featureFlags,
    UserLocalisedCampaigns userLocalisedCampaigns, LocalisedCampaignSystem localisedCampaignSystem, IGeoIpCountryCodeProvider countryCodes,
    IEnvironmentProvider environment, IMorvicEventDispatcher events, IMorvicDiContainer container)
    : StartSessionCommand<StartMorvicSessionRequest>
{
    readonly int oldPlatform = playerData.Platform;
    readonly string oldBaseLocation = userLocalisedCampaigns.GetBaseLocation();

    public override MorvicResult ExecuteStartSession(StartMorvicSessionRequest request)
    {
        if (string.IsNullOrEmpty(request.clide)) return MorvicResult.CreateFail(ErrorCodes.ClideIsBlank, "No clide");
        if (CheckConfiguration() is { IsSuccessful: false } unusable) return unusable;
        if (request.session == null) return MorvicResult.CreateFail(ErrorCodes.SessionIsNull, "Session is null");
        // The same request was sent twice.
        if (playerData.SessionStartedTime == playerData.PreviousSessionStartedTime && playerData.Platform != 0)
            return MorvicResult.CreateFail(ErrorCodes.InvalidSessionStartTimestamp,
                $"Session start timestamp is the same as last session start time {request.timestamp:O} "
                + $"vs {playerData.PreviousSessionStartedTime:O}");

        // Must precede the campaign, migration and setup steps, so that they see feature flags
        // evaluated for the new session's country and environment.
        NoteSession(request.session);
        var reports = container.CreateInstance<SessionAnalytics>();
        reports.TrackSessionStart(request);
        events.Dispatch(new SessionStartEvent(request.analytics_device, request.session, request.currentPlayerLocationCountryCode));

        if (request.forceNameChange is { } name)
        {
            profileTO.name = name.name;
            profileTO.nameUid = name.uid;
        }
        var located = localisedCampaignSystem.InitialiseLocalisedCampaign(
            GetCampaignCountry(request), request.updatedCountryCode, out var campaignChanged);
        if (!located.IsSuccessful) return located;
        reports.TrackCampaign();

        var migrated = container.CreateInstance<AccountMigrator>().Migrate(request);
        if (!migrated.IsSuccessful) return migrated;
        // Needs the campaign step's result, campaignChanged, and therefore cannot move above it.
        container.CreateInstance<SessionSetup>().Run(request.timestamp, campaignChanged);
        // Reported after migration and setup, so that balance changes made by them are included.
        reports.TrackBalances();

        // Read again because the steps above may have moved the player to another campaign; the
        // field still holds the earlier location.
        var baseLocation = userLocalisedCampaigns.GetBaseLocation();
        if (oldPlatform != playerData.Platform || oldBaseLocation != baseLocation)
            events.Dispatch(new SessionStartProfileDataChangedEvent(oldPlatform, playerData.Platform, oldBaseLocation, baseLocation));
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>
    /// Whether this configuration was built into the game. Such a configuration is only for starting the game; a server must use a
    /// published one.
    /// </summary>
    public static bool IsBakedConfigVersion(string version)
    {
        // Build metadata after a plus sign is cut off before the suffix is compared:
        // "1.4.0-baked+77" becomes "1.4.0-baked" and matches, while "1.4.0+77" becomes "1.4.0" and
        // does not.
        var build = version.IndexOf('+');
        return (build > 0 ? version[..build] : version).EndsWith("-baked", StringComparison.Ordinal);
    }

    /// <summary>
    /// The version checks apply on a server only, so a game client can start with its built-in
    /// configuration. The check of owned content runs in both places. The message ends in "g." for
    /// the game configuration and "s." for the songs.
    /// </summary>
    MorvicResult CheckConfiguration()
    {
        if (MorvicEnvironment.IsOnServer && IsBakedConfigVersion(gameConfig.version)) return Fail("g.");
        if (MorvicEnvironment.IsOnServer && IsBakedConfigVersion(songConfig.version)) return Fail("s.");
        return container.CreateInstance<OwnedContentCheck>().FindEmptyDatabase() is { } empty
            ? Fail($"{empty} is empty, but the player owns some of it.") : MorvicResult.SuccessfulResult;

        static MorvicResult Fail(string which) => MorvicResult.CreateFail(ErrorCodes.UsingInvalidConfig, "Using invalid config " + which);
    }

    void NoteSession(PlayerSessionTO session)
    {
        // Fills in the request's own session object, not a copy, so the start event dispatched
        // later carries this country and environment too. An unknown country becomes an empty
        // string.
        session.country = countryCodes.CountryCode()?.ToLowerInvariant() ?? "";
        session.environment = environment.EnvironmentName;
        profileTO.session = session;
        // Which features are enabled depends on country and environment.
        featureFlags.ClearCache();
    }

    /// <summary>
    /// The request can override the country in debug mode only; otherwise cheatClientCountryCode is
    /// ignored.
    /// </summary>
    string? GetCampaignCountry(StartMorvicSessionRequest request) =>
        MorvicEnvironment.IsDebug && !string.IsNullOrEmpty(request.cheatClientCountryCode)
            ? request.cheatClientCountryCode : countryCodes.CountryCodeForLocalisedCampaign();
}
