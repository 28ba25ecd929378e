namespace Kestrine.Play.Tests;

/// <summary>Plays all notes exactly in time, and follows the paths of ribbons.</summary>
/// <param name="place">Returns the screen position at which a lane's notes are due. The second argument moves it sideways.</param>
sealed class PerfectPlayer(GameInteractionController notes, Func<int, float, Vector3> place)
{
    const double Frame = 1 / 60.0;

    readonly List<(SwitchInteraction Ribbon, TouchInput Touch)> ribbons = [];

    public void PlayAll()
    {
        List<(double Time, Action Act)> actions = [];
        foreach (var note in notes.Interactions)
        {
            var start = note.Info.StartExecuteTime;
            TouchInput touch = new(1);
            actions.Add((start, () => { touch.Activate(place(note.Info.Data.Track, 0), 0, 0); note.OnTouchStart(touch, start, start); }));
            if (note is SwitchInteraction ribbon) ribbons.Add((ribbon, touch));
            if (!note.HasFlick) continue;
            var swipe = note is FlickInteraction ? start : note.Info.EndExecuteTime;
            var direction = note.Info.Data.GetFlickDirection();
            actions.Add(
                (swipe, () => { touch.Update(touch.LastPosition + InteractionUtils.CalculateFlickDirection(direction) * Display.Dpi, 0,
                    0); note.OnDragUpdate(touch, swipe); }));
        }
        double time = 0;
        // The sort is stable, so that a touch stays before the swipe that belongs to it.
        foreach ((var at, var act) in actions.OrderBy(action => action.Time))
        {
            for (; time + Frame < at; time += Frame) Tick(time);
            Tick(at);
            act();
        }
        for (var end = notes.LatestTimeReleventToInteractions + 2; time < end; time += Frame) Tick(time);
    }

    void Tick(double time)
    {
        foreach ((var ribbon, var touch) in ribbons)
        {
            if (!ribbon.IsTouching) continue;
            touch.Update(
                place(ribbon.Info.Data.Track,
                    ribbon.ReferenceSpline.CreatePositionAtTime(time - ribbon.Info.StartExecuteTime).Position.Point.pos.X), 0, 0);
            ribbon.OnDragUpdate(touch, time);
        }
        notes.TickLogic(time);
        notes.TickVisuals(time);
    }
}
