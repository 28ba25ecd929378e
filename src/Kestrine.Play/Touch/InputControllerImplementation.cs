namespace Kestrine.Play.Touch;

/// <summary>Hears what an implementation gets from the device.</summary>
public interface iInputControllerImplementationListener
{
    void OnTouch(int fingerId, TouchPhase phase, Vector2 position, double timestamp, bool startedOnUI = false);
}

/// <summary>One way in which touches come from a device.</summary>
public interface iInputControllerImplementation : IDisposable
{
    void SetListener(iInputControllerImplementationListener? listener);
    /// <summary>Tells of everything that has come since the last time, in order.</summary>
    void Tick();
    void StartImplementation();
    void StopImplementation();
    /// <summary>In seconds, on the clock that stamps its touches.</summary>
    double GetSystemTime();
}

/// <summary>What most ways share.</summary>
public abstract class InputControllerImplementation : iInputControllerImplementation
{
    protected const string Channel = "Input";

    protected iInputControllerImplementationListener? Listener { get; private set; }

    public void SetListener(iInputControllerImplementationListener? listener) => Listener = listener;
    public virtual void StartImplementation() { }
    public virtual void StopImplementation() { }
    public virtual void Tick() { }
    /// <summary>The frame's start, not this moment: the song's time is taken then, too, and the two are compared.</summary>
    public virtual double GetSystemTime() => Time.Unscaled;
    public virtual void Dispose() => SetListener(null);
}
