/*
 * Shows one song of a shuffle event as a card and reports presses of its buttons to a callback.
 * Setup stores the song and the callback and fills the parts that don't change later, then
 * RefreshActiveStates puts the card into its normal, playable look. SetupForAnimation replaces
 * that look after a play, until the next refresh. Both go through Show, which sets the toggle
 * states and reads the best score again. Setup has to come first, since the score is looked up by
 * the BeatmapTemplate that it assigns.
 */
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Events;

public enum SongShuffleEventSongElementSelectionType { Play = 0, Preview = 1, ToggleSongInfo = 2 }

/// <summary>
/// Several states can be on at once: a playable card has ShowPlay together with either ShowScore or
/// ShowXpMultiplier.
/// </summary>
public sealed class SongShuffleEventSongElementState : TypedFlowMultiToggle<SongShuffleEventSongElementState.State>
{
    public enum State { ShowPlay = 0, ShowScore = 1, ShowXpMultiplier = 2, ShowXpGained = 3, Inactive = 4 }
}

/// <summary>
/// One of a shuffle's songs. Shows its multiplier or the player's best score, and after a play the points that it has brought.
/// </summary>
public sealed class SongShuffleEventSongElement : SongFanCard
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserSeasons userSeasons = null!;

    [Authored] SongInfoElement? songInfoElement = null;
    [Authored] SongBestScoreElement? scoreElement = null;
    /// <summary>A text with the best score, or a text that says that the song hasn't been played yet.</summary>
    [Authored] TamberText? scoreLabel = null;
    [Authored] PaintedSongXpBonusElement? xpBonusElement = null;
    [Authored] UIButton? playButton = null, previewButton = null, toggleSongInfoButton = null;
    [Authored] SongShuffleEventSongElementState states = null!;
    [Authored] CostElement? costElement = null;

    Action<SongShuffleEventSongElement, SongShuffleEventSongElementSelectionType>? onPressed;
    /// <summary>
    /// Survives refreshes, and Setup doesn't reset it, so a card that is set up again keeps the
    /// view that was chosen last.
    /// </summary>
    bool showingScore;

    /// <summary>
    /// Null if the card has no cost element, so callers have to check it.
    /// </summary>
    public UIRect? XpSourceRect => costElement ? costElement.CurrencyIconRect : null;

    /// <summary>
    /// The listeners read onPressed at the time of the press, so they are added once and Setup can
    /// still replace the callback. A press before Setup does nothing.
    /// </summary>
    [Inject]
    void Listen()
    {
        playButton.TryAddListener(() => onPressed?.Invoke(this, SongShuffleEventSongElementSelectionType.Play));
        previewButton.TryAddListener(() => onPressed?.Invoke(this, SongShuffleEventSongElementSelectionType.Preview));
        toggleSongInfoButton.TryAddListener(() => onPressed?.Invoke(this, SongShuffleEventSongElementSelectionType.ToggleSongInfo));
    }

    public void Setup(
        LiveOpsSongShuffleEvent liveOpsSongShuffleEvent, BeatmapTemplate beatmapTemplate,
        Action<SongShuffleEventSongElement, SongShuffleEventSongElementSelectionType> onPressed)
    {
        BeatmapTemplate = beatmapTemplate;
        this.onPressed = onPressed;
        if (songInfoElement) songInfoElement.Setup(beatmapTemplate);
        var multiplier = liveOpsSongShuffleEvent.GetPointsMultiplierForSong(beatmapTemplate);
        if (xpBonusElement)
            xpBonusElement.Setup(
                multiplier, beatmapTemplate.GetDifficulty(), liveOpsSongShuffleEvent.MultiplierDifferentToNormalDifficulty(multiplier));
        RefreshActiveStates();
    }

    /// <summary>Sets the id by which tutorials find the play button.</summary>
    public void SetFtueUiElementId(string tag)
    {
        if (playButton && playButton.FtueTaggableId == "") playButton.SetFtueTriggerId(tag);
    }

    public void RefreshActiveStates() => Show(isActive: true, isPlayable: true, xpGained: 0);

    /// <summary>Shows the points that a play has brought. Meanwhile the song can't be started.</summary>
    public void SetupForAnimation(bool active, int xpGained)
    {
        // The currency belongs to the active season, so without one the cost element is left as it
        // is.
        if (costElement && userSeasons.HasActiveSeason) costElement.Initialise(userSeasons.SeasonPointsCurrency, xpGained);
        Show(active, isPlayable: false, xpGained);
    }

    /// <summary>
    /// For example, a refresh with showingScore false turns on ShowPlay and ShowXpMultiplier, while
    /// SetupForAnimation(true, 50) leaves only ShowXpGained on.
    /// </summary>
    void Show(bool isActive, bool isPlayable, int xpGained)
    {
        states[SongShuffleEventSongElementState.State.Inactive] = !isActive;
        states[SongShuffleEventSongElementState.State.ShowPlay] = isPlayable;
        states[SongShuffleEventSongElementState.State.ShowScore] = isPlayable && showingScore;
        states[SongShuffleEventSongElementState.State.ShowXpMultiplier] = isPlayable && !showingScore;
        states[SongShuffleEventSongElementState.State.ShowXpGained] = xpGained > 0;
        GameObjectUtils.SetActiveIfExists(toggleSongInfoButton, isPlayable);
        // The song may have been played elsewhere since the panel was made.
        ShowBest();
    }

    public void ShowScore() => ShowInfo(true);
    public void ShowXpMultiplier() => ShowInfo(false);

    /// <summary>
    /// Since this refreshes the card, it also ends the look from SetupForAnimation: the card is
    /// playable again and the gained points disappear.
    /// </summary>
    void ShowInfo(bool score)
    {
        showingScore = score;
        RefreshActiveStates();
    }

    void ShowBest()
    {
        var owned = userBeatmaps.GetOwnedBeatmap(BeatmapTemplate);
        // A song that isn't owned and one without a high score both give 0, which leads to the
        // text for unplayed songs.
        var best = owned?.HighestScore?.absoluteScore ?? 0;
        if (scoreElement) scoreElement.SetBeatmap(BeatmapTemplate, best, owned?.HighestGrade);
        if (!scoreLabel) return;
        if (best > 0) scoreLabel.SetLoc(TamberLang.GetTranslator("event-shuffle-best").Bind("score", best));
        else scoreLabel.SetLoc(TamberLang.GetTranslator("event-shuffle-unplayed"));
    }
}
