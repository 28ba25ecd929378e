namespace Quillon.Framework.Bindory;

/// <summary>A list of listeners that contains each one only once.</summary>
public sealed class InterfaceList<T> : ListenerList<T> where T : class
{
    public override bool Add(T? listener) => !Contains(listener) && base.Add(listener);
}
