namespace Kestrine.Rules.Ads;

/// <summary>Chooses which ads a player is offered, and where. Without a profile there are none.</summary>
public sealed class VideoAdsProfileSystem
{
    public readonly record struct DetermineVideoAdsProfileResult(VideoAdsProfileTemplate? Profile, VideoAdsProfilePickerTemplate? Picker);

    // empty yet: all of these
    public DetermineVideoAdsProfileResult DetermineVideoAdsProfile() => default;
    public void Cmd_OnSessionStarted() { }
    public void Cmd_UpdateVideoAdsProfileIfNecessary() { }
    public void Cmd_ForceVideoAdsProfile(VideoAdsProfileTemplate? profile) { }
}
