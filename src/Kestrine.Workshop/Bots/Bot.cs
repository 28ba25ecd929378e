using Kestrine.Rules.Songs;

namespace Kestrine.Workshop.Bots;

/// <summary>Plays a song by touching the track where and when notes are due.</summary>
public sealed class Bot(DiContainer play)
{
    /// <summary>A finger's action for a note. The offset from the lane's place is in inches.</summary>
    public readonly record struct Gesture(double SongTime, TouchPhase Phase, Vector2 Offset = default);

    /// <summary>The lowest finger id that bots use for notes. Lower ones belong to the mouse, and to people.</summary>
    public const int FirstFinger = 3;

    const double SwipeTakes = 0.03, TapTakes = 0.05, SlideStep = 1 / 60.0;
    const int Fingers = 8, LeftThumb = FirstFinger + Fingers, RightThumb = LeftThumb + 1;

    readonly GameController controller = play.Resolve<GameController>()!;
    readonly SongTouches touches = new();
    bool hasThumbsDown;
    (int, int) windowSize;

    /// <summary>Returns how late a note is hit, in seconds. Null if the bot doesn't touch the note.</summary>
    public Func<Interaction, double?> Error { get; init; } = _ => 0;
    /// <summary>Replaces the bot's own gestures for a note, unless it returns null.</summary>
    public Func<Interaction, IEnumerable<Gesture>?>? Gestures { get; init; }
    public GameController Controller => controller;

    /// <summary>Makes the bot's touches for one frame. Called before the engine runs that frame.</summary>
    public void Play()
    {
        if (controller.CurrentState == GameControllerState.SongIntro)
        {
            HoldThumbs();
            return;
        }
        if (controller.CurrentState != GameControllerState.Playing) return;
        // In a window of another size, the lanes are elsewhere.
        if (windowSize != (Display.Width, Display.Height)) Plan();
        touches.Play(controller.SongTime);
    }

    /// <summary>
    /// Like <see cref="Play"/>, but resumes a song that has paused by itself: after a slow frame, or when the window lost the focus. If the
    /// player has paused it, it stays paused.
    /// </summary>
    public void PlayOn()
    {
        if (controller is { CurrentState: GameControllerState.Paused, IsPauseWanted: false }) controller.OnResumeButtonPressed();
        Play();
    }

    /// <summary>
    /// Makes the bot's touches for one frame, and then runs the engine's frame. For callers that run the engine's frames themselves.
    /// </summary>
    public void PlayFrame()
    {
        Play();
        Engine.Frame();
    }

    /// <summary>Lifts all of the bot's fingers, which would otherwise keep touching the next screen.</summary>
    public static void LetGo()
    {
        foreach (var touch in Input.Touches)
            if (touch is { IsDown: true, Id: >= FirstFinger and <= RightThumb })
                Input.Inject(touch.Id, TouchPhase.Canceled, touch.Position);
    }

    void HoldThumbs()
    {
        if (hasThumbsDown) return;
        hasThumbsDown = true;
        Input.Inject(LeftThumb, TouchPhase.Began, PlaceOf(0));
        Input.Inject(RightThumb, TouchPhase.Began, PlaceOf(2));
    }

    void Plan()
    {
        if (touches.IsEmpty)
        {
            Input.Inject(LeftThumb, TouchPhase.Ended, PlaceOf(0));
            Input.Inject(RightThumb, TouchPhase.Ended, PlaceOf(2));
        }
        windowSize = (Display.Width, Display.Height);
        touches.Clear();
        foreach (var note in play.Resolve<GameInteractionController>()!.Interactions)
            foreach (var gesture in Gestures?.Invoke(note) ?? Touch(note))
                touches.Add(gesture.SongTime, FirstFinger + note.Info.Id % Fingers, gesture.Phase,
                    PlaceOf(note.Info.FirstLaneIndex) + gesture.Offset * Display.Dpi);
    }

    IEnumerable<Gesture> Touch(Interaction note)
    {
        if (Error(note) is not { } late) return [];
        double start = note.Info.StartExecuteTime + late, end = note.Info.IsHold ? note.Info.EndExecuteTime + late : start;
        if (note is SwitchInteraction ribbon) return Follow(ribbon, start, end);
        if (!note.HasFlick) return [new(start, TouchPhase.Began), new(end + TapTakes, TouchPhase.Ended)];
        var away = GetSwipe(note);
        return [new(note.Info.IsHold ? start : start - SwipeTakes, TouchPhase.Began), new(end, TouchPhase.Moved, away),
            new(end + 0.01, TouchPhase.Ended, away)];
    }

    static Vector2 GetSwipe(Interaction note)
    {
        var way = InteractionUtils.CalculateFlickDirection(note.Info.Data.GetFlickDirection());
        return new(way.X, way.Y);
    }

    /// <summary>Keeps the finger at the point where the ribbon crosses the perfect line.</summary>
    IEnumerable<Gesture> Follow(SwitchInteraction ribbon, double start, double end)
    {
        Vector2 lane = PlaceOf(ribbon.Info.FirstLaneIndex), offset = default;
        yield return new(start, TouchPhase.Began);
        for (var time = start; time < end; time += SlideStep)
        {
            var side = ribbon.ReferenceSpline.CreatePositionAtTime(time - start).Position.Point.pos.X;
            offset = (PlaceOf(ribbon.Info.FirstLaneIndex, side) - lane) / Display.Dpi;
            yield return new(time, TouchPhase.Moved, offset);
        }
        if (ribbon.HasFlick) yield return new(end, TouchPhase.Moved, offset += GetSwipe(ribbon));
        yield return new(end + TapTakes, TouchPhase.Ended, offset);
    }

    /// <summary>Returns the point on the screen where a lane meets the perfect line, moved by a distance to the side.</summary>
    public Vector2 PlaceOf(int lane, float side = 0)
    {
        var track = play.Resolve<TrackSplineData>()!;
        var place = play.Resolve<TrackSplineBeatmapData>()!.GetInteractionPointOnLane(
            track.CalculatePositionAndOrientOnSpline(track.SplineProgressOfPerfect), lane);
        place.X += side;
        var screen = play.Resolve<RhythmGameAsset>()!.InteractionCamera.WorldToScreen(place);
        return new(screen.X, screen.Y);
    }
}
