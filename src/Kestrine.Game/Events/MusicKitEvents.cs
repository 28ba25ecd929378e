namespace Kestrine.Game.Events;

public enum MusicKitStatusType
{
    Unknown,
    DisabledDueToPlatform,
    DisabledDueToFeatureOff,
    DisabledDueToActiveRequirement,
    DisabledDueToMusicLibraryNotSupported,
    DisabledDueToMusicLibraryRestricted,
    DisabledDueToMusicLibraryDenied,
    MusicLibraryPermissionNotDetermined,
    DisabledDueToNoCapabilities,
    DisabledDueToErrorRequestingCapabilities,
    EligibleForAppleMusic,
    DisabledDueToHavingAppleMusicButCannotWriteToLibrary,
    FullyEnabled,
}

public readonly record struct GetMusicKitDeveloperTokenEvent(Action<GetMusicKitDeveloperToken_Resp> ResultCallback);
public readonly record struct GetMusicKitExtensionCodeAuthenticationEvent(Action<GetMusicKitAuthentication_Resp> ResultCallback);
public readonly record struct MusicKitLikedSongsStatusChangedEvent(bool UnseenLikedSong, bool UnsyncedLikedSong);
public readonly record struct MusicKitStatusChangedEvent(MusicKitStatusType Status);
