namespace Quillon.Framework.Bindory;

/// <summary>A few reusable objects of one type for each thread. They come back as they were returned: empty lists before.</summary>
public static class StaticPool<T> where T : class, new()
{
    public const int MaxInstances = 16;

    [ThreadStatic] static Stack<T>? _stack;

    public static T Get() => _stack != null && _stack.TryPop(out var pooled) ? pooled : new T();

    public static void Return(T? obj)
    {
        _stack ??= new Stack<T>(MaxInstances);
        if (obj != null && _stack.Count < MaxInstances)
            _stack.Push(obj);
    }
}
