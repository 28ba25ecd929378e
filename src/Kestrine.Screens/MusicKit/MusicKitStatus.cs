using System.Collections;
using static Kestrine.Game.Events.MusicKitStatusType;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface.SKCloudServiceAuthorizationStatus;
using static Kestrine.Screens.MusicKit.MusicKitNativeInterface.SKCloudServiceCapability;

namespace Kestrine.Screens.MusicKit;

/// <summary>
/// Whether the player can link their music service and, if not, the reason. Also tracks whether liked songs are missing from the playlist.
/// </summary>
public sealed class MusicKitStatus(
    DeviceSettings deviceSettings, ICoroutineRunner coroutineRunner, MusicKitNativeInterface musicKitNativeInterface,
    FeatureFlags featureFlags, Requirements requirements, GameConfig gameConfig, MusicKitLog log,
    Signal<MusicKitStatusChangedEvent> statusChanged, Signal<MusicKitLikedSongsStatusChangedEvent> likedSongStatusChanged,
    Signal<Performance_AppStateChangedEvent> stateChanged) : IDiDestroyedHandler
{
    List<Action<MusicKitStatusChangedEvent>> onRefreshCompleteCallbacks = [];

    public MusicKitStatusType Status { get; private set; }
    public SKCloudServiceCapability Capabilities { get; private set; }
    public bool RefreshingStatus { get; private set; }

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated)
    {
        likedBeatmapsUpdated.Add(OnLikedSongsChanged);
        stateChanged.Add(OnStateChanged);
    }

    /// <summary>Removes the listener, since the signal outlives the session.</summary>
    public void OnDiDestroyed() => stateChanged.Remove(OnStateChanged);

    void OnStateChanged(Performance_AppStateChangedEvent change)
    {
        if (change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadingIntoMainMenu) RefreshStatus(null);
    }

    public bool IsMusicKitFeatureEnabled() => Status >= DisabledDueToMusicLibraryRestricted;

    public void RefreshStatus(Action<MusicKitStatusChangedEvent>? onComplete) =>
        coroutineRunner.StartCoroutine(RefreshStatusCoroutine(onComplete));

    /// <summary>Refreshes the status, and then calls back. If a refresh is already running, calls back when that refresh ends.</summary>
    public IEnumerator RefreshStatusCoroutine(Action<MusicKitStatusChangedEvent>? onComplete)
    {
        if (onComplete != null && !onRefreshCompleteCallbacks.Contains(onComplete)) onRefreshCompleteCallbacks.Add(onComplete);
        if (RefreshingStatus) yield break;

        RefreshingStatus = true;
        var status = FindObstacle();
        if (status == Unknown)
        {
            var result = RequestCapabilitiesResultCode.ErrorUnknown;
            var hasAnswered = false;
            musicKitNativeInterface.RequestMusicKitCapabilities((found, code) =>
            {
                Capabilities = found;
                result = code;
                hasAnswered = true;
            });
            while (!hasAnswered) yield return null;
            status = result != RequestCapabilitiesResultCode.Success ? DisabledDueToErrorRequestingCapabilities
                : Capabilities.HasFlag(SKCloudServiceCapabilityAddToCloudMusicLibrary) ? FullyEnabled
                : Capabilities.HasFlag(SKCloudServiceCapabilityMusicCatalogSubscriptionEligible) ? EligibleForAppleMusic
                : Capabilities.HasFlag(SKCloudServiceCapabilityMusicCatalogPlayback) ? DisabledDueToHavingAppleMusicButCannotWriteToLibrary
                : DisabledDueToNoCapabilities;
        }

        log.Write($"Status: {status}");
        Status = status;
        statusChanged.Dispatch(new(status));

        var hearing = onRefreshCompleteCallbacks;
        onRefreshCompleteCallbacks = [];
        RefreshingStatus = false;
        foreach (var callback in hearing) callback(new(Status));
    }

    public void RemoveRefreshCompleteCallback(Action<MusicKitStatusChangedEvent> onComplete) =>
        onRefreshCompleteCallbacks.Remove(onComplete);

    /// <summary>
    /// Returns why the service can't be linked, as far as this is known without asking the service. <c>Unknown</c> if no reason is known.
    /// </summary>
    MusicKitStatusType FindObstacle()
    {
        if (!IsHere) return DisabledDueToPlatform;
        if (!featureFlags.IsEnabled(gameConfig.Config.MusicKitEnabled)) return DisabledDueToFeatureOff;
        if (!requirements.IsRequirementsMet(gameConfig.AppleMusicSettings.MusicKitActiveRequirement)) return DisabledDueToActiveRequirement;
        return musicKitNativeInterface.GetAuthorizationStatus() switch
        {
            SKCloudServiceAuthorizationStatusRestricted => DisabledDueToMusicLibraryRestricted,
            SKCloudServiceAuthorizationStatusDenied => DisabledDueToMusicLibraryDenied,
            SKCloudServiceAuthorizationStatusNotDetermined => MusicLibraryPermissionNotDetermined,
            _ => Unknown,
        };
    }

    /// <summary>Marks the playlist as incomplete when the player likes another song.</summary>
    void OnLikedSongsChanged(LikedBeatmapsUpdatedEvent change)
    {
        if (Status == FullyEnabled && change.NumAdded is -1 or >= 1) SetLikedSongs(unseen: true, unsynced: true);
    }

    /// <summary>Called when the player opens the options, where the music service is found.</summary>
    public void MarkLikedSongsSeen() => SetLikedSongs(unseen: false, unsynced: deviceSettings.AppleMusicUnsyncedLikedSong.Value);

    public void SetLikedSongs(bool unseen, bool unsynced)
    {
        deviceSettings.AppleMusicUnseenLikedSong.Value = unseen;
        deviceSettings.AppleMusicUnsyncedLikedSong.Value = unsynced;
        likedSongStatusChanged.Dispatch(new(unseen, unsynced));
    }
}
