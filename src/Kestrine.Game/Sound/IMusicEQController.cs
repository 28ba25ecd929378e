namespace Kestrine.Game.Sound;

public sealed class EQBarData
{
    public float Value;
}

/// <summary>Receives the music's equaliser bars. All listeners share the arrays: read them, and don't keep them.</summary>
public interface IMusicEQChangeListener
{
    /// <summary>Called on the main thread, in every frame.</summary>
    void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues);
    /// <summary>Called on the equaliser's own thread, after each measurement.</summary>
    void Thread_EqDataUpdated(float[] rawValues) { }
}

/// <summary>Measures how loud the music is, from low to high frequencies, in as many bars as a listener asks for.</summary>
public interface IMusicEQController
{
    void AddListener(int numBars, IMusicEQChangeListener listener);
    /// <param name="numBars">The number with which the listener was added.</param>
    void RemoveListener(int numBars, IMusicEQChangeListener listener);
    void GenerateFakeData();
    void SetEQShouldBeActive(bool shouldBeActive);
}
