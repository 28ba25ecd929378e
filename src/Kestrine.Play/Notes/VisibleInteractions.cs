namespace Kestrine.Play.Notes;

/// <summary>Keeps the notes that are on the screen.</summary>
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
    /// Returns the time from which on all notes that are being held can be seen coming. They have to be played again from their start.
    /// </summary>
    public double GetTimeBeforeHeldNotes(float travelTime)
    {
        var time = double.MaxValue;
        foreach (var note in Notes)
            if (note is { IsBeingHandled: true, LogicComplete: false })
                time = Math.Min(time, note.Info.StartExecuteTime - travelTime * note.Info.BeatsInHeightModifier);
        return time;
    }

    /// <summary>Finished notes stay finished. One that was held when the song stopped has to be played again.</summary>
    public void ResetUnfinished()
    {
        foreach (var note in Notes.ToArray())
            if (!note.LogicComplete) note.Reset();
    }

    /// <summary>Visible notes may finish their animations, although the song has stopped.</summary>
    public void AllowHandledInteractionsToComplete()
    {
        foreach (var note in Notes) note.AllowVisualToComplete();
    }
}
