/*
 * Collects lines of text about touches, notes and game states, and hands them to a bug report when
 * the play pauses or shows its results. Three developer settings decide which events are written.
 * Each event method checks its flag, builds its text in one shared buffer and passes it to
 * AddLine, which moves the text to the log and empties the buffer. A lane number at the end of a
 * line later selects its column in the table.
 */
using System.Globalization;
using System.Text;

namespace Kestrine.Play.Notes;

/// <summary>
/// Logs what happened to each touch during a play, if a device setting enables this. Whenever the song stops, the log is shared as text,
/// and as a table with a column for each lane.
/// </summary>
public sealed class GameInputLogger : ITouchLog, iPlayerPrefChangedListener<bool>, IDiDestroyedHandler
{
    /// <summary>
    /// Capacity is the log's initial size in characters, not a limit. Columns covers lanes 0 to 3.
    /// </summary>
    const int Capacity = 1_000_000, Columns = 4;
    const string Nothing = "NO LOGS", NotActive = " TOUCH WAS NOT ACTIVE BUT SHOULD HAVE BEEN";

    readonly DeviceSettings deviceSettings;
    readonly EventBus eventBus;
    readonly ICoroutineRunner coroutineRunner;
    /// <summary>
    /// Shared by all messages, so whoever writes to it must finish with AddLine before another
    /// message begins.
    /// </summary>
    readonly CharArray line = new(256);
    /// <summary>
    /// Stays null until a setting is first turned on, which avoids the large allocation otherwise.
    /// It is kept when the settings are turned off again.
    /// </summary>
    StringBuilder? log;
    bool inputGameLogging, inputMoveLogging, inputLogging;
    GameControllerState state;

    public GameInputLogger(DeviceSettings deviceSettings, EventBus eventBus, ICoroutineRunner coroutineRunner, IDiDestroyer destroyer)
    {
        this.deviceSettings = deviceSettings;
        this.eventBus = eventBus;
        this.coroutineRunner = coroutineRunner;
        destroyer.AddDestroyable(this);
        SetupListeners();
    }

    /// <summary>Whether each play begins with an empty log.</summary>
    public bool ClearLogOnRhythmGameStart { get; set; } = true;
    public bool AnyLoggingEnabled => inputGameLogging || inputMoveLogging || inputLogging;

    /// <summary>
    /// Used both to add and to remove the listeners, so that the two can't drift apart. A new
    /// setting also needs its own branch in PlayerPrefChanged, where the last branch takes whatever
    /// the others don't.
    /// </summary>
    ReadOnlySpan<PlayerPrefKeyItem<bool>> Settings => (PlayerPrefKeyItem<bool>[])
        [deviceSettings.Developer.DebugSettings_VerboseInputGameLogging, deviceSettings.Developer.DebugSettings_VerboseInputMoveLogging,
            deviceSettings.Developer.DebugSettings_VerboseInputLogging];

    void SetupListeners()
    {
        // The immediate call gives the flags their starting values and creates the log if a
        // setting is already on.
        foreach (var setting in Settings) setting.AddListener(this, fireImmediately: true);
        eventBus.AddListener<GameControllerStateChangedEvent>(GameStateChanged);
    }

    public void OnDiDestroyed()
    {
        foreach (var setting in Settings) setting.RemoveListener(this);
        eventBus.RemoveListener<GameControllerStateChangedEvent>(GameStateChanged);
    }

    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> item)
    {
        // The last branch also sets the static flag that EndFlick reads, so this setting turns on
        // the notes' own logging too.
        if (item == deviceSettings.Developer.DebugSettings_VerboseInputGameLogging) inputGameLogging = item.Value;
        else if (item == deviceSettings.Developer.DebugSettings_VerboseInputMoveLogging) inputMoveLogging = item.Value;
        else InteractionUtils.VerboseInputLogging = inputLogging = item.Value;
        // Keeps the rule on which AddLine relies: if a flag is true, the log exists. An existing
        // log keeps its lines.
        if (AnyLoggingEnabled) log ??= new(Capacity);
    }

    public void Cleanup() => log?.Clear();

    // Events from the device

    public void InputControllerBegan()
    {
        if (!AnyLoggingEnabled) return;
        var name = deviceSettings.Developer.OverrideInputImplementationName.Value;
        AddLine(line.Write("InputType:").Write(InputControllerFactory.GetInputImplementationOverride(name).ToString()));
    }

    public void GotoRhythmGame(GameSetup gameSetup)
    {
        if (!AnyLoggingEnabled) return;
        // Must come before the line below, which would otherwise be erased from the new play's
        // log.
        if (ClearLogOnRhythmGameStart) Cleanup();
        AddLine(gameSetup.BeatMap is { } beatmap
            ? line.Write("GotoRhythmGame Beatmap:").Write(beatmap.idLabel).Write('(').WriteRaw(beatmap.id).Write(')')
            : line.Write("GotoRhythmGame with null gamesetup/Beatmap"));
    }

    public void TouchReceivedAtImplementation(int fingerId, TouchPhase phase, Vector2 position, double timestamp)
    {
        // A finger that moves or rests can report in every frame, so those phases have their own
        // setting. Began, for example, depends on inputLogging alone.
        if (phase is TouchPhase.Moved or TouchPhase.Stationary ? !inputMoveLogging : !inputLogging) return;
        line.Write("IMP TouchReceived ID:").WriteRaw(fingerId).Write(" phase:").Write(phase.ToString());
        // No lane is known at this stage, so it is estimated from the position. On a display 1000
        // wide, x = 300 gives 0.3 and lane 0, and x = 700 gives lane 2.
        AddLine(WritePlace(fingerId, position).Write(" time:").WriteDecimal(timestamp), GetLaneForTouchX(position.X));
    }

    public void TouchStartedAtImplementation(TouchInput touch)
    {
        if (inputLogging)
            AddTouch("IMP TouchStarted", touch, TouchPhase.Began, touch.StartedOnUI ? " startedOverUI:true" : " startedOverUI:false");
    }

    public void TouchMovedAtImplementation(TouchInput touch, TouchPhase phase)
    {
        if (inputMoveLogging) AddTouch("IMP TouchMoved", touch, phase, touch.Active ? "" : NotActive);
    }

    public void TouchEndedAtImplementation(TouchInput touch, TouchPhase phase)
    {
        if (inputLogging) AddTouch("IMP TouchEnded", touch, phase, touch.Active ? "" : NotActive);
    }

    public void MoreTouchesRemovedThanAddedAtImplementation()
    {
        if (inputLogging) AddLine(line.Write("ActiveTouchCount is negative...more touches removed than added...WTF?"));
    }

    /// <summary>
    /// Callers check their flag first, because this writes without checking and AddLine needs a
    /// log.
    /// </summary>
    void AddTouch(string title, TouchInput touch, TouchPhase phase, string remark)
    {
        var place = touch.LastPosition;
        line.Write(title);
        AddLine(WritePlace(touch.FingerId, new(place.X, place.Y), phase).Write(remark), GetLaneForTouchX(place.X));
    }

    /// <summary>
    /// Continues the line that the caller has begun. Without a phase, that part is left out, as for
    /// a received touch, whose phase is already written.
    /// </summary>
    CharArray WritePlace(int fingerId, Vector2 position, TouchPhase? phase = null)
    {
        line.Write(" finger:").WriteRaw(fingerId);
        if (phase is { } known) line.Write(" phase:").Write(known.ToString());
        return line.Write(" pos(").WriteDecimal(position.X).Write(' ').WriteDecimal(position.Y).Write(')');
    }

    /// <summary>Estimates the lane of a touch from its horizontal position, before its exact place on the track is known.</summary>
    public static int GetLaneForTouchX(float x) => (x / Display.Width) switch { < 0.36f => 0, > 0.64f => 2, _ => 1 };

    // Events from the play

    public void TouchBeforeInteraction(TouchInput touch, int lane, float splineProgress, float highest)
    {
        if (inputGameLogging)
            AddLine(WriteFinger(touch, lane, " is at spline point:").WriteDecimal(splineProgress)
                .Write(" but interaction highest point is ")
                .WriteDecimal(highest).Write(" so ignoring"), lane);
    }

    public void NoTouchWrapperForTouch(int fingerId, int lane)
    {
        if (inputGameLogging)
            AddLine(line.Write("Touch with Finger:").WriteRaw(fingerId).Write(" on lane:").WriteRaw(lane)
                .Write(" had no touchWrapper, creating one"), lane);
    }

    public void TouchTakenByInteraction(TouchInput touch, int lane, Interaction note) =>
        AddOutcome(touch, lane, " taken by interaction:", note);
    public void InteractionInterestedInTouch(TouchInput touch, int lane, Interaction note) =>
        AddOutcome(touch, lane, " is interested in by interaction:", note);
    public void TouchStartNotWantedByInteraction(TouchInput touch, int lane, Interaction note) =>
        AddOutcome(touch, lane, " is not wanted by interaction:", note);

    public void TouchFailedToHitInteraction(TouchInput touch, int lane)
    {
        if (inputGameLogging) AddLine(WriteFinger(touch, lane, " failed to hit any interaction"), lane);
    }

    public void InteractionLeftScreenAndFailed(Interaction note) =>
        AddGameTouchLine("Interaction Left Screen And Failed:", inputGameLogging, note: note);
    public void InteractionFailedForIncompleteMovement(Interaction note) =>
        AddGameTouchLine("Interaction Failed for incomplete movement:", inputGameLogging, note: note);

    /// <summary>Adds a line of your own while debugging. If no lane is given, the note's lane is used, or else the finger's.</summary>
    public void AddGameTouchLine(string title, bool allowFlag, TouchInput? touch = null, int? lane = null, Interaction? note = null)
    {
        // The caller chooses allowFlag, so it can be true while no setting has ever been on. That
        // is why the log is checked here as well.
        if (!allowFlag || log == null) return;
        line.Write(title);
        if (note != null) WriteNote(line, note);
        if (touch != null) AddTouchInputData(touch);
        // The first known lane wins. A note in lane 2 touched at the left edge is logged under 2,
        // and with no lane, note or finger the line gets no suffix and lands in the first column.
        AddLine(line, lane ?? note?.Info.FirstLaneIndex ?? (touch == null ? null : GetLaneForTouchX(touch.LastPosition.X)));
    }

    /// <summary>Writes the finger's first and last position, and the state of the play.</summary>
    void AddTouchInputData(TouchInput touch)
    {
        Vector3 start = touch.StartPosition, last = touch.LastPosition;
        line.Write(" finger:").WriteRaw(touch.FingerId)
            .Write(" start pos(").WriteDecimal(start.X).Write(' ').WriteDecimal(start.Y)
            .Write(") last pos(").WriteDecimal(last.X).Write(' ').WriteDecimal(last.Y)
            .Write(") game state:").Write(state.ToString());
    }

    void GameStateChanged(GameControllerStateChangedEvent changed)
    {
        // Stored even while logging is off, so that lines added later name the current state.
        state = changed.NewState;
        if (inputGameLogging) AddLine(line.Write("GameState Changed to:").Write(changed.NewState.ToString()));
        // Sharing doesn't clear the log, so the report at the results repeats what was shared at a
        // pause in the same play.
        if (changed.NewState is GameControllerState.Paused or GameControllerState.Results) ShareOutput();
    }

    void AddOutcome(TouchInput touch, int lane, string outcome, Interaction note)
    {
        if (inputGameLogging) AddLine(WriteNote(WriteFinger(touch, lane, outcome), note), lane);
    }

    /// <summary>
    /// Begins the line and returns the buffer unfinished, for the caller to append details and pass
    /// it to AddLine.
    /// </summary>
    CharArray WriteFinger(TouchInput touch, int lane, string outcome) =>
        line.Write("Touch with Finger:").WriteRaw(touch.FingerId).Write(" on lane:").WriteRaw(lane).Write(outcome);

    static CharArray WriteNote(CharArray line, Interaction note) =>
        line.WriteRaw(note.Info.Id).Write(" with Type:").Write(note.Info.InteractionType.ToString())
        .Write(" with StartBeatIndex:").WriteDecimal(note.Info.StartBeatIndex).Write(" on lane:").WriteRaw(note.Info.FirstLaneIndex);

    // The shared log

    /// <summary>Adds a line to the log. If it belongs to a lane, the lane's number is appended.</summary>
    void AddLine(CharArray text, int? lane = null)
    {
        // The suffix is also read by CreateLogCSV, which expects exactly a space and one digit in
        // brackets, as in " [2]". Change both together.
        if (lane is { } known) text.Write(" [").WriteRaw(known).Write(']');
        log!.Append(text.Span).Append('\n');
        // Without this, the next message would begin with the text of this one.
        line.Clear();
    }

    public string CreateLogCSV()
    {
        // Covers both a log that was never created and an empty one.
        if (log is not { Length: > 0 }) return Nothing;
        StringBuilder table = new(log.Length);
        // The last line break is trimmed because it would otherwise add an empty row.
        foreach (var entry in log.ToString().TrimEnd('\n').Split('\n'))
        {
            // Tests the last four characters. A line that doesn't match, such as a change of
            // state, goes whole into column 0.
            var hasLane = entry is [.., ' ', '[', >= '0' and <= '9', ']'];
            var column = hasLane ? entry[^2] - '0' : 0;
            for (var i = 0; i < Columns; i++)
            {
                if (i > 0) table.Append(',');
                // The suffix is cut off here, since the column already shows the lane: "abc [2]"
                // becomes ",,abc,".
                if (i == column) table.Append(hasLane ? entry.AsSpan(0, entry.Length - 4) : entry);
            }
            table.Append('\n');
        }
        return table.ToString();
    }

    public void ShareOutput()
    {
        // Nothing is shared if no setting has been on. A log that exists but is empty is still
        // shared, with the text for no logs in both attachments.
        if (log == null) return;
        coroutineRunner.StartCoroutine(BugReport.Prepare(new()
        {
            body = "GameInputLogger Logs (See Attached)",
            fileData = [new("InputLogs", log.Length > 0 ? log.ToString() : Nothing), new("InputLogsCSV", CreateLogCSV())],
        }));
    }
}

file static class Decimals
{
    /// <summary>Writes a number with a decimal point, whatever the language is. A comma would begin a new column.</summary>
    public static CharArray WriteDecimal(this CharArray line, double number) =>
        line.Write(number.ToString("0.00", CultureInfo.InvariantCulture));
}
