/*
 * Shows one version of a song and reports a tap on it through Selected. Setup must come first: it
 * stores the beatmap, fills the labels, stars and grades from the player's owned copy, and
 * switches the states that tell how a missing version can be won. Selection is set apart from
 * that, through SetSelected.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Home;

/// <summary>The states of one version of a song: whether the player has it, and how it can be won.</summary>
public sealed class SongTypeSelectElementState : TypedFlowMultiToggle<SongTypeSelectElementState.State>
{
    /// <summary>
    /// These are separate switches rather than one choice: an owned deluxe version has both
    /// IsDeluxe and IsOwned on.
    /// </summary>
    public enum State { IsDeluxe, IsSelected, IsOwned, CanBeUnlockedWithMedal, CanBeUnlockedFromBox, ComingSoon, FeatureNotUnlockedYet }
}

/// <summary>One version of a song, with the player's result, or with how to win it.</summary>
public sealed class SongTypeSelectElement : UIElement
{
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly DeluxeBeatmapsClient deluxeBeatmapsClient = null!;
    [Inject] readonly UserBeatmaps beatmaps = null!;

    [Authored] SongTypeSelectElementState state = null!;
    [Authored] TamberText[] typeNames = [];
    [Authored] TamberText UnlockInformationText = null!;
    [Authored] SongDifficultyElement[] difficulties = [];
    [Authored] StarElements[] stars = [];
    [Authored] GradeDisplayElement[] gradeDisplayElements = [];
    [Authored] UIButton[] selectButtons = [];

    /// <summary>
    /// Null before Setup and when the song lacks this version; taps then do nothing.
    /// </summary>
    BeatmapTemplate? beatmap;

    public Action<BeatmapTemplate>? Selected { private get; set; }

    [Inject]
    void Listen() => selectButtons.TryAddListener(OnSelectButtonClicked);

    void OnSelectButtonClicked()
    {
        // Ownership is looked up again at the tap, so Selected only ever receives a beatmap that
        // is owned at that moment.
        if (beatmap != null && beatmaps.IsOwned(beatmap)) Selected?.Invoke(beatmap);
    }

    /// <summary>Shows a version of a song. The beatmap is null if the song doesn't have this version.</summary>
    public void Setup(BeatmapTemplate? beatmap, bool deluxeType)
    {
        this.beatmap = beatmap;
        // Null means the player lacks this version, which disables the buttons and opens the way
        // to the unlock states below.
        var owned = beatmaps.GetOwnedBeatmap(beatmap);

        foreach (var name in typeNames) name.SetLoc(deluxeType ? "deluxe" : "deluxe-mode-type-standard");
        UnlockInformationText.SetLoc(deluxeBeatmapsClient.GetUnlockText());
        foreach (var difficulty in difficulties) difficulty.Setup(beatmap.GetDifficulty());
        foreach (var row in stars) row.Setup(owned?.HighestGrade);
        foreach (var best in gradeDisplayElements) best.Setup(owned);
        foreach (var button in selectButtons) button.Interactable = owned != null;

        state.Setup();
        state[SongTypeSelectElementState.State.IsDeluxe] = deluxeType && beatmap != null;
        state[SongTypeSelectElementState.State.IsOwned] = owned != null;

        var isMissing = owned == null;
        var isFeatureUnlocked = deluxeBeatmaps.IsDeluxeFeatureUnlocked();
        bool later = deluxeBeatmaps.IsUnlockableInFuture(beatmap), now = deluxeBeatmaps.IsDeluxeBeatmapUnlockable(beatmap);
        state[SongTypeSelectElementState.State.CanBeUnlockedWithMedal] = isMissing && isFeatureUnlocked && later;
        state[SongTypeSelectElementState.State.CanBeUnlockedFromBox] = isMissing && isFeatureUnlocked && now;
        // Stands in when neither way to win the version applies, so a missing version still gets a
        // state once the feature is unlocked.
        state[SongTypeSelectElementState.State.ComingSoon] = isMissing && isFeatureUnlocked && !later && !now;
        // With the feature locked, a missing standard version that exists gets none of these four
        // states: deluxeType is false and beatmap isn't null.
        state[SongTypeSelectElementState.State.FeatureNotUnlockedYet] =
            isMissing && !isFeatureUnlocked && (deluxeType || beatmap == null);
    }

    public void SetOnTappedAudio(uint id)
    {
        // An id without an audio event leaves the buttons' tap sound as it was.
        if (Config.AudioConfig.GetAudioEventById(id) is not { } sound) return;
        foreach (var button in selectButtons) button.SetTapSound(sound);
    }

    public void SetSelected(bool selected) => state[SongTypeSelectElementState.State.IsSelected] = selected;
}
