/*
 * Puts a chosen box into the player's slots and moves the game's clock forward. Boxes come from a
 * sorted list with a search field, or from two buttons whose ids are set on the panel; both ways
 * end in Fill. Skips run through Cheat, and the clock's text is renewed when a TimeCheatEvent
 * arrives.
 */
using Kestrine.Rules.Execution;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel for the boxes in the player's slots, and for the game's clock.</summary>
public sealed class QAOverlayCasesElement : QAOverlayElement
{
    /// <summary>
    /// Sent as whole minutes: a day is 1440, and the month, counted as 31 days, is 44,640.
    /// </summary>
    static readonly (string Text, TimeSpan Span)[] skips =
    [
        ("1 min", TimeSpan.FromMinutes(1)), ("10 min", TimeSpan.FromMinutes(10)), ("1 hour", TimeSpan.FromHours(1)),
        ("1 day", TimeSpan.FromDays(1)), ("1 month", TimeSpan.FromDays(31)),
    ];

    /// <summary>The ids of two boxes that have buttons of their own.</summary>
    [Authored] uint caseA = 1, caseB = 1;

    [Inject] readonly UserDebugData userDebugData = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;

    GachaBoxTemplate[] gachaBoxes = [];
    TamberText clock = null!;

    protected override void Setup(ToolList controls)
    {
        gachaBoxes = [.. gameConfig.GachaBoxTemplates.OrderBy(static box => box.idLabel, StringComparer.Ordinal)];

        controls.Status("Into the first slot:");
        var search = controls.TextField("Search");
        var boxes = controls.DropDown([.. gachaBoxes.Select(static box => box.idLabel)]);
        search.Changed += boxes.Search;
        controls.Button("Fill it", () =>
        {
            if (CheckChoice(boxes)) Fill(gachaBoxes[boxes.Selected]);
        });

        var row = controls.Row();
        // An id without a matching box gets no button. Equal ids give two buttons for the same
        // box.
        foreach (var id in (uint[])[caseA, caseB])
            if (Array.Find(gachaBoxes, box => box.id == id) is { } quick) row.BoxButton(quick, () => Fill(quick));

        clock = controls.Status();
        row = controls.Row();
        foreach (var (text, span) in skips) row.Button(text, () => Cheat(CheatType.SkipTime, (int)span.TotalMinutes));
        eventBus.AddListener<TimeCheatEvent>(_ => Refresh(), Object);
    }

    void Fill(GachaBoxTemplate box) => Cheat(CheatType.ForceGachaBox, (int)box.id);

    protected override void Refresh()
    {
        var skipped = userDebugData.GetDebugCheatSkipTimespan();
        // Adds the skipped time to the timestamp: 10:00 with 90 minutes skipped shows as 11:30,
        // and the skip as 0.01:30. Red marks a clock that was moved.
        var now = morvicTime.ExecutionTimestamp + skipped;
        clock.SetLocalisedText($"Skipped: {skipped:d\\.hh\\:mm}. The game's clock says {now:T} {now:d}");
        clock.Color = skipped == default ? Color.White : new(1, 0, 0);
    }
}
