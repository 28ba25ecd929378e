/*
 * Keeps an icon sized to its note's tile and moves it along the track until the note is collected
 * or missed. Setup subscribes to the play's data, which delivers the track and lanes that sizing
 * and movement depend on. SetupForInteraction then ties the icon to a note's visual, and
 * UpdateVisual places it for the current song time. ShowMissed, which ShowCollection calls by
 * default, unties the icon and hands it back to the factory, and Dispose ends the subscription.
 */
namespace Kestrine.Play.NoteVisuals;

/// <summary>An icon on a note's tile, which moves along the track with the note.</summary>
public abstract class CollectableVisual : Component, IInteractionCollectableVisual, IRhythmGameDataChangeListener
{
    /// <summary>The icon's height above the track.</summary>
    [Authored] float laneOffsetHeight = 0.6f;
    /// <summary>
    /// The unit of <see cref="heightBorderAmount"/> and <see cref="widthBorderAmount"/>, as a fraction of the tile's width.
    /// </summary>
    [Authored] float fractionOfWidthBorder = 0.1f;
    /// <summary>
    /// Both amounts are totals for the two opposite sides together. With the defaults, the icon's
    /// width is at most 1 - 4 * 0.1 = 0.6 of the tile's.
    /// </summary>
    [Authored] float heightBorderAmount = 3;
    [Authored] float widthBorderAmount = 4;

    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] protected readonly IInteractionVisualFactory interactionVisualFactory = null!;

    /// <summary>
    /// Both stay null until RhythmGameDataChanged delivers them.
    /// </summary>
    TrackSplineData trackSplineData = null!;
    TrackSplineBeatmapData trackSplineBeatmapData = null!;

    protected InteractionVisual? InteractionVisual { get; private set; }
    protected abstract RhythmGameSpriteElement? Icon { get; }

    public SceneObject SceneObject => Object;

    /// <summary>
    /// Without an icon this reads as 1 and ignores writes. An unchanged value is not passed on to
    /// the icon.
    /// </summary>
    public float Alpha
    {
        get => Icon is { } icon ? icon.Alpha : 1;
        set
        {
            if (Icon is { } icon && icon.Alpha != value) icon.Alpha = value;
        }
    }

    public virtual void Setup()
    {
        Object.SetLayerAndChildLayers(RhythmGameAsset.NotesLayer);
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    public void Dispose() => rhythmGameDataChangeNotifier.RemoveChangeListener(this);

    public void RhythmGameDataChanged(TrackSplineData? track, TrackSplineBeatmapData? lanes, BeatmapInstance? beatmapInstance)
    {
        // The pair is replaced only as a whole, so a notification that lacks either one leaves the
        // previous track and lanes in use.
        if (track != null && lanes != null)
        {
            trackSplineData = track;
            trackSplineBeatmapData = lanes;
        }
    }

    /// <summary>
    /// Reads the track and lanes, so it can run only after they have been delivered. Space is
    /// reserved for the icon's height at the full width of a lane.
    /// </summary>
    protected void Initialise(RhythmGameSpriteElement icon)
    {
        icon.Initialise(trackSplineData.PixelsPerUnit);
        icon.AllocateForHeight(icon.GetHeightForWidth(trackSplineBeatmapData.LaneWidth));
    }

    public virtual void SetupForInteraction(InteractionVisual interactionVisual)
    {
        InteractionVisual = interactionVisual;
        if (Icon is not { } icon) return;
        // Taps always show their icon, other notes only if the setting allows it. This also brings
        // back an icon that InteractionInputStart hid for an earlier note.
        icon.Object.Active = interactionVisual.Interaction is TapInteraction || gameInteractionData.DisplayCheckpointSpriteOnHolds;
        FitInto(
            icon, interactionVisual.MainVisualLaneWidthScale * interactionVisual.Interaction!.VisualWidth,
            interactionVisual.Interaction.VisualHeight);
    }

    /// <summary>
    /// Fits the width first, then shrinks the icon in proportion if it is too tall. A square icon
    /// on a tile 2 wide and 1.4 high has a border unit of 0.2, so it starts at 1.2 by 1.2; the
    /// height leaves room for only 0.8, and it becomes 0.8 by 0.8.
    /// </summary>
    void FitInto(RhythmGameSpriteElement icon, float tileWidth, float tileHeight)
    {
        var border = tileWidth * fractionOfWidthBorder;
        float width = tileWidth - border * widthBorderAmount, height = icon.GetHeightForWidth(width);
        var room = tileHeight - border * heightBorderAmount;
        if (height > room)
        {
            width = icon.GetWidthForHeight(room);
            height = room;
        }
        icon.Create(width, height);
    }

    public void UpdateVisual(double songTime)
    {
        // After Cleanup the icon has no note to follow and stays where it is.
        if (InteractionVisual is not { Interaction: { } interaction }) return;
        trackSplineData.PositionAndOrientTransformOnSpline(
            interaction.GetSplineProgressForTime(songTime, interaction.Info.StartExecuteTime),
            trackSplineBeatmapData.GetLaneCenterOffset(interaction.Info.FirstLaneIndex), laneOffsetHeight, Object);
    }

    /// <summary>
    /// Only hides the icon. It remains tied to its note until Cleanup.
    /// </summary>
    public void InteractionInputStart()
    {
        if (Icon is { } icon) icon.Object.Active = false;
    }

    public virtual void ShowCollection(double songTime, int starIndex) => ShowMissed(songTime, starIndex);

    /// <summary>
    /// The return comes last, so that the factory receives an icon that is already hidden and
    /// untied from its note.
    /// </summary>
    public void ShowMissed(double songTime, int starIndex)
    {
        InteractionInputStart();
        Cleanup();
        interactionVisualFactory.ReturnInteractionStarVisual(this);
    }

    public void Cleanup() => InteractionVisual = null;

    /// <summary>Does nothing, since icons keep their own colours.</summary>
    public void SetStreakColors(GameStreakColors gameStreakColors) { }
}
