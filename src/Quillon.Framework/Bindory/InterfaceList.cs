namespace Quillon.Framework.Bindory;

/// <summary>
/// Listeners in the order in which they came, each once. They may come and go while the list is walked: who is removed isn't called any
/// more, who is added is called from the next walk on. A walk allocates nothing.
/// </summary>
public sealed class InterfaceList<T> where T : class
{
    readonly List<T?> list = [];
    int walks;

    /// <summary>False when it was there already, or is null.</summary>
    public bool Add(T? obj)
    {
        if (obj == null || list.Contains(obj)) return false;
        list.Add(obj);
        return true;
    }

    public void Remove(T? obj)
    {
        var index = obj == null ? -1 : list.IndexOf(obj);
        if (index < 0) return;
        if (walks > 0)
            list[index] = null;
        else
            list.RemoveAt(index);
    }

    public void Clear()
    {
        if (walks > 0)
            System.Runtime.InteropServices.CollectionsMarshal.AsSpan(list).Clear();
        else
            list.Clear();
    }

    public void ForEach(Action<T> callback)
    {
        walks++;
        try
        {
            for (int i = 0, count = list.Count; i < count; i++)
                if (list[i] is { } listener)
                    callback(listener);
        }
        finally
        {
            if (--walks == 0)
                list.RemoveAll(static listener => listener == null);
        }
    }
}
