namespace Kestrine.Play.Notes;

// A note's visual, and the star or event tile that the note carries.
public abstract partial class Interaction
{
    public virtual void TickVisual(double songTime)
    {
        if (isOnScreen && HasFinishedShowing(songTime)) ReturnVisual();
        else if (!isOnScreen && !LogicComplete && songTime >= Info.VisualSizeInformation.TimeWhenVisible && !IsPast(songTime))
            CreateVisual();
        if (processingEnabled && Visual) Visual.Tick(songTime);
    }

    // Some visuals never report that they are complete, for example after a miss. They go back to the pool when the note has left the
    // screen.
    bool HasFinishedShowing(double songTime) => Visual ? Visual.IsVisualComplete || LogicComplete && IsPast(songTime) : LogicComplete;

    bool IsPast(double songTime) => songTime >= Info.VisualSizeInformation.TimeWhenHidden;

    /// <summary>Gets a visual for the note. If none is available, the note is invisible but can be played.</summary>
    public virtual void CreateVisual()
    {
        isOnScreen = true;
        missTime = CalculateMissTime();
        visibleInteractionHandler.InteractionVisibleStart(this);
        if (Visual) return;
        var visual = visualFactory.GetInteractionVisual(this);
        if (!visual) return;
        Visual = visual;
        if (!visual.IsSetupForInteraction(this)) visual.SetupForInteraction(this);
        visual.ActivateForInteraction(this);
    }

    public virtual void ReturnVisual()
    {
        if (!isOnScreen) return;
        isOnScreen = false;
        if (Visual)
        {
            var visual = Visual;
            Visual = null;
            visual.Cleanup();
            visualFactory.ReturnInteractionVisual(visual);
        }
        visibleInteractionHandler.InteractionVisibleEnd(this);
    }

    /// <summary>
    /// Resets the note, so that it can be played again. Its visual is shown at once, since the tile would otherwise disappear for a frame.
    /// </summary>
    public void BringBack(double songTime)
    {
        Reset();
        TickVisual(songTime);
    }

    /// <summary>Called when the note was missed, but the song goes on.</summary>
    public virtual void InteractionHasSoftFailed(double songTime)
    {
        if (Visual) Visual.SoftFail(songTime);
        CollectCollectable(songTime, success: false);
    }

    /// <summary>Lets the note's animations continue while the song is stopped.</summary>
    public virtual void AllowVisualToComplete()
    {
        if (Visual) Visual.ReleaseAnimationsFromSongTime();
    }

    /// <summary>Places a checkpoint star on the note, or removes it if the index is -1.</summary>
    public virtual void SetIsStar(int starIndex)
    {
        CollectableType = starIndex == -1 ? CollectableType.None : CollectableType.CheckPointStar;
        StarIndex = starIndex;
    }

    public void SetTotaliseEventTile() => CollectableType = CollectableType.TotaliserEvent;

    protected virtual CollectableCollectionData CreateCollectableCollectionData() => new(CollectableType, this, default, 1, 1);

    public void CollectCollectable(double songTime, bool success)
    {
        if (CollectableType == CollectableType.None) return;
        var data = CreateCollectableCollectionData();
        if (Visual) data.ScreenPosition = Visual.GetCollectablePosition(songTime);
        if (success) interactionListener.CollectableCollected(data);
        else interactionListener.CollectableMissed(data);
        if (IsCheckpoint && Visual) Visual.ShowCollectable(songTime, StarIndex, success);
    }
}
