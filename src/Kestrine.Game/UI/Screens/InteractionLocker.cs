namespace Kestrine.Game.UI.Screens;

public readonly record struct BeginInteractionLock(string? OptionalId = null);
public readonly record struct EndInteractionLock(string? OptionalId = null);
public readonly record struct InteractionLockStateChanged(bool LockEnabled);

/// <summary>
/// Blocks input to the UI while any lock is held: by a screen in transition, a load or a scripted flow. Locks are taken and released
/// through the event bus, and nest. A lock's id only helps to find out what has taken it.
/// </summary>
public sealed class InteractionLocker : EventBusCommand<BeginInteractionLock, EndInteractionLock>
{
    const string Channel = "UI";

    [Inject] readonly EventDispatcher eventSystem = null!;

    readonly List<string> lockIds = [];
    /// <summary>Ids of locks that a reset has removed. The code that took them may still be running, and will end them later.</summary>
    readonly List<string> droppedIds = [];
    bool forceUnlocked;
    int lockCounter;

    public bool Locked => lockCounter > 0 && !forceUnlocked;
    public bool HasMultipleLocks => lockCounter > 1;
    public int Debug_GetLockCounter => lockCounter;
    public bool Debug_GetForcedUnlock => forceUnlocked;
    public IReadOnlyList<string> Debug_GetLockIds => lockIds;

    protected override void Execute(BeginInteractionLock begin) => BeginLock(begin.OptionalId);
    protected override void Execute(EndInteractionLock end) => EndLock(end.OptionalId);

    public void BeginLock(string? id = null)
    {
        if (lockCounter == 0)
            Lock();
        lockCounter++;
        if (!string.IsNullOrEmpty(id))
            lockIds.Add(id);
        Logger.LogCh(Channel, "Beginning interaction lock - ", id, "[Counter:", lockCounter, "]");
    }

    public void EndLock(string? id = null)
    {
        if (id != null && !lockIds.Contains(id) && droppedIds.Remove(id)) return;
        var hadNone = lockCounter == 0;
        if (!hadNone)
            lockCounter--;
        if (!string.IsNullOrEmpty(id))
            lockIds.Remove(id);
        Logger.LogCh(Channel, "Ending lock - ", id, "[Counter:", lockCounter, "]");
        if (hadNone)
            Logger.WarnCh(Channel, "More locks have ended than began - " + id);
        if (lockCounter > 0) return;
        // A forced unlock only lasts until the last lock ends. Later locks block input as usual.
        forceUnlocked = false;
        Unlock();
    }

    /// <summary>Allows input although it is locked, until <see cref="ResumeLock"/> is called or the last lock ends.</summary>
    public void ForceUnlock()
    {
        if (lockCounter == 0) return;
        forceUnlocked = true;
        Unlock();
    }

    /// <summary>Ends a forced unlock. Input is locked again if any lock is left.</summary>
    public void ResumeLock()
    {
        if (!forceUnlocked) return;
        forceUnlocked = false;
        Lock();
    }

    /// <summary>Removes all locks.</summary>
    public void Reset()
    {
        forceUnlocked = false;
        if (lockCounter == 0) return;
        lockCounter = 0;
        droppedIds.AddRange(lockIds);
        lockIds.Clear();
        Unlock();
    }

    public void Lock()
    {
        Logger.LogCh(Channel, "Disabling event system");
        SetInput(false);
    }

    public void Unlock()
    {
        Logger.LogCh(Channel, "Enabling event system");
        SetInput(true);
    }

    void SetInput(bool on)
    {
        if (eventSystem)
            eventSystem.Enabled = on;
        eventBus.Fire(new InteractionLockStateChanged(!on));
    }
}

public static class InteractionLocks
{
    /// <summary>
    /// Locks input until the returned lock is disposed. With "using" in a routine, that also happens when the routine is stopped.
    /// </summary>
    public static InteractionLock LockInteraction(this IEventBus? eventBus, string id)
    {
        eventBus.TryFire(new BeginInteractionLock(id));
        return new(eventBus, id);
    }
}

public readonly struct InteractionLock(IEventBus? eventBus, string id) : IDisposable
{
    public void Dispose() => eventBus.TryFire(new EndInteractionLock(id));
}
