namespace Kestrine.Play.Notes;

/// <summary>Keeps a list of the notes that are on the screen.</summary>
public interface IVisibleInteractionHandler
{
    void InteractionVisibleStart(Interaction interaction);
    void InteractionVisibleEnd(Interaction interaction);
}

/// <summary>The notes that are on the screen, in the order in which they appeared.</summary>
public sealed class VisibleInteractions : IVisibleInteractionHandler
{
    public List<Interaction> Notes { get; } = new(100);

    public void InteractionVisibleStart(Interaction interaction) => Notes.Add(interaction);
    public void InteractionVisibleEnd(Interaction interaction) => Notes.Remove(interaction);

    /// <summary>
    /// Returns the latest song time at which none of the held notes is visible yet. The song is rewound to this time, since these notes
    /// have to be played again from their start.
    /// </summary>
    public double GetTimeBeforeHeldNotes(float travelTime)
    {
        var time = double.MaxValue;
        foreach (var note in Notes)
            if (note is { IsBeingHandled: true, LogicComplete: false })
                time = Math.Min(time, note.Info.StartExecuteTime - travelTime * note.Info.BeatsInHeightModifier);
        return time;
    }

    /// <summary>Resets the visible notes that aren't complete. A note that was held when the song stopped has to be played again.</summary>
    public void ResetUnfinished()
    {
        foreach (var note in Notes.ToArray())
            if (!note.LogicComplete) note.Reset();
    }

    /// <summary>Lets visible notes complete their animations while the song is stopped.</summary>
    public void AllowHandledInteractionsToComplete()
    {
        foreach (var note in Notes) note.AllowVisualToComplete();
    }
}
