/*
 * Works out which ad profile applies to the player and stores it in userVideoAds when it differs
 * from the stored one. Cmd_OnSessionStarted runs the update, which asks DetermineVideoAdsProfile
 * for the profile. A debug override is tried first, then the pickers from highest to lowest
 * priority. The first picker that ValidatePicker accepts supplies the profile; if none passes, the
 * profile is null.
 */
namespace Kestrine.Rules.Ads;

/// <summary>
/// Chooses the player's ad profile, which determines what ads are offered, and where. Without an ad profile, there are no ads.
/// </summary>
public sealed class VideoAdsProfileSystem
{
    /// <param name="Picker">Null if a developer has chosen the profile.</param>
    public readonly record struct DetermineVideoAdsProfileResult(VideoAdsProfileTemplate? Profile, VideoAdsProfilePickerTemplate? Picker);

    public enum ResultType { CanUse, FailNullPicker, FailNullProfile, FailNotEnabled, FailABGroup, FailRequirements }

    public readonly record struct ValidateVideoAdsProfilePickerResult(
        ResultType Result, VideoAdsProfilePickerTemplate? Picker, string ResultText)
    {
        public bool Success => Result == ResultType.CanUse;
    }

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserDebugData userDebugData = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// Sorted on the first read and then kept, so later changes to the configured pickers or their
    /// priorities don't reorder it. The sort is stable: pickers of equal priority stay in
    /// configured order.
    /// </summary>
    List<VideoAdsProfilePickerTemplate>? sortedPickers;

    public IReadOnlyList<VideoAdsProfilePickerTemplate> SortedVideoAdsProfilePickers =>
        sortedPickers ??= [.. gameConfig.VideoAdsProfilePickers.OrderByDescending(picker => picker.priority)];

    public void Cmd_OnSessionStarted() => Cmd_UpdateVideoAdsProfileIfNecessary();

    public void Cmd_UpdateVideoAdsProfileIfNecessary()
    {
        var current = userVideoAds.ActiveVideoAdsProfile;
        (var profile, var picker) = DetermineVideoAdsProfile();
        if (profile == current) return;
        // Dispatched before the new profile is stored, so a handler that runs during the dispatch
        // still finds the old one in userVideoAds.
        events.Dispatch(new VideoAdsProfileUpdatedEvent(current, profile, picker));
        userVideoAds.Cmd_SetActiveVideoAdsProfile(profile);
    }

    public DetermineVideoAdsProfileResult DetermineVideoAdsProfile()
    {
        // An override that finds a profile skips the pickers and all their checks; otherwise the
        // pickers decide.
        if (gameConfig.GetVideoAdsProfileById(userDebugData.AdProfileOverride) is { } forced) return new(forced, null);
        var picker = DetermineVideoAdsProfilePicker();
        return new(picker?.profile, picker);
    }

    public VideoAdsProfilePickerTemplate? DetermineVideoAdsProfilePicker() => SortedVideoAdsProfilePickers.FirstOrDefault(CanUsePicker);

    public bool CanUsePicker(VideoAdsProfilePickerTemplate? picker) => ValidatePicker(picker).Success;

    /// <summary>
    /// The first failed check gives the result. The null checks lead because the later ones read
    /// the picker's members.
    /// </summary>
    public ValidateVideoAdsProfilePickerResult ValidatePicker(VideoAdsProfilePickerTemplate? picker)
    {
        if (picker == null) return new(ResultType.FailNullPicker, picker, "Null VideoAdsProfilePickerTemplate");
        if (picker.profile == null) return new(ResultType.FailNullProfile, picker, "Null VideoAdsProfileTemplate reference");
        if (!picker.enabled) return new(ResultType.FailNotEnabled, picker, "Not Enabled");
        if (!MatchesABGroup(picker)) return new(ResultType.FailABGroup, picker, "Incorrect AB Group");
        if (requirements.IsRequirementsMet(picker.requirement)) return new(ResultType.CanUse, picker, "");
        var reason = requirements.GetRequirementString(picker.requirement);
        return new(ResultType.FailRequirements, picker, string.IsNullOrEmpty(reason) ? "Requirement Failure" : reason);
    }

    /// <summary>
    /// A picker without a group suits every player, and a null picker counts as one without a
    /// group.
    /// </summary>
    public bool MatchesABGroup(VideoAdsProfilePickerTemplate? picker) =>
        string.IsNullOrEmpty(picker?.abGroup) || picker.abGroup == gameConfig.VideoAdsSettings.VideoAdsProfilePickerActiveABGroup;
}
