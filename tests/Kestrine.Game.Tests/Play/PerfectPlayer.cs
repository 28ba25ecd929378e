using Vantor;

namespace Kestrine.Game.Tests.Play;

/// <summary>Touches every note at its moment, or off it by what it is told.</summary>
sealed class PerfectPlayer(GameInteractionController notes, Func<Interaction, double>? error = null)
{
    const double Frame = 1 / 60.0;

    public void PlayAll()
    {
        List<(double Time, Action Act)> actions = [];
        foreach (Interaction note in notes.Interactions)
        {
            double offset = error?.Invoke(note) ?? 0, start = note.Info.StartExecuteTime + offset;
            TouchInput touch = new(note.Info.Id);
            actions.Add((start, () => { touch.Activate(default, 0, 0); note.OnTouchStart(touch, start, note.Info.StartExecuteTime); }));
            if (!note.HasFlick) continue;
            double swipe = note is FlickInteraction ? start : note.Info.EndExecuteTime + offset;
            FlickDirection direction = note.Info.Data.GetFlickDirection();
            actions.Add((swipe, () => { touch.Update(InteractionUtils.CalculateFlickDirection(direction) * Display.Dpi, 0, 0); note.OnDragUpdate(touch, swipe); }));
        }
        double time = 0;
        // A stable order keeps a touch before its swipe.
        foreach ((double at, Action act) in actions.OrderBy(action => action.Time))
        {
            for (; time + Frame < at; time += Frame) Tick(time);
            Tick(at);
            act();
        }
        for (double end = notes.LatestTimeReleventToInteractions + 2; time < end; time += Frame) Tick(time);
    }

    void Tick(double time)
    {
        notes.TickLogic(time);
        notes.TickVisuals(time);
    }
}
