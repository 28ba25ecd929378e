namespace Kestrine.Game.Sound;

/// <summary>
/// The segment of a song that is playing. Each part of the game plays another segment. Glue is the song's beginning, which loops until the
/// player is ready.
/// </summary>
public enum eMusicState { Unknown = 0, Game = 1, Gacha = 2, Preview = 3, Results = 4, Glue = 5 }

public enum eStateListenerType { OneOff = 0, Repeated = 1 }

readonly record struct StateChangeListener<T>(T StateToListenFor, eStateListenerType ListenerType, Action<T> Callback)
{
    public bool Matches(T state, eStateListenerType listenerType, Action<T> callback) =>
        this == new StateChangeListener<T>(state, listenerType, callback);
}

/// <summary>Listeners may add and remove listeners while they are called.</summary>
sealed class StateChangeListeners<T> where T : struct, Enum
{
    readonly List<StateChangeListener<T>> listeners = [];

    public void Add(T state, eStateListenerType type, Action<T> callback) => listeners.Add(new(state, type, callback));

    public void RemoveLast(T state, eStateListenerType type, Action<T> callback)
    {
        var index = listeners.FindLastIndex(listener => listener.Matches(state, type, callback));
        if (index >= 0) listeners.RemoveAt(index);
    }

    public void Clear() => listeners.Clear();

    public void Fire(T state)
    {
        for (var i = 0; i < listeners.Count; i++)
        {
            var listener = listeners[i];
            if (!EqualityComparer<T>.Default.Equals(listener.StateToListenFor, state)) continue;
            // Removed before the call: the callback may add or remove listeners, and so change this listener's index.
            if (listener.ListenerType == eStateListenerType.OneOff) listeners.RemoveAt(i--);
            listener.Callback(state);
        }
    }
}
