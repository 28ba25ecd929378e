namespace Quillon.Framework.Bindory;

/// <summary>Holds each listener once.</summary>
public sealed class InterfaceList<T> : ListenerList<T> where T : class
{
    public override bool Add(T? listener) => !Contains(listener) && base.Add(listener);
}
