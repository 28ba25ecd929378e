/*
 * Defines effects that are started with Fire and report their end to listeners through OnComplete.
 * The base class forwards colours to its colorables and keeps the listeners, while subclasses
 * supply the effect itself.
 */
namespace Kestrine.Play.Stage;

public interface iVisualizerAction
{
    void Fire();
    void AddListener(iVisualizerListener? listener);
    void SetColors(Color baseColor, Color darkColor);
}

public interface iVisualizerListener
{
    void OnComplete(iVisualizerAction action);
}

/// <summary>An effect of the stage. It runs once each time it is triggered.</summary>
public class VisualizerAction : Component, iVisualizerAction
{
    [Authored] VisualizerActionColorable[] colorables = [];

    readonly ListenerList<iVisualizerListener> visualizerListeners = new();

    public virtual void AddListener(iVisualizerListener? listener) => visualizerListeners.Add(listener);

    public virtual void SetColors(Color baseColor, Color darkColor)
    {
        foreach (var colorable in colorables) colorable.SetColors(baseColor, darkColor);
    }

    /// <summary>
    /// Starts nothing and reports nothing. An override must see to it that OnComplete is called
    /// when its effect ends, since a pool takes the action back only then.
    /// </summary>
    public virtual void Fire() { }

    public void OnComplete()
    {
        foreach (var listener in visualizerListeners) listener.OnComplete(this);
    }
}
