using System.Collections.Concurrent;

namespace Kestrine.Online.Bridge;

/// <summary>
/// A class of a platform's library, one of its objects, or a listener that the game hands to it. Whatever it is, its methods are called by
/// their names. A library calls listeners on any thread.
/// </summary>
public interface IPlatformObject
{
    /// <exception cref="MissingMethodException">It has no method of that name.</exception>
    object? Call(string method, params object?[] arguments);
}

/// <summary>
/// The classes that a platform offers, by their full names. On a desktop there are none but those that somebody added: whoever finds
/// nothing does without.
/// </summary>
public static class PlatformBridge
{
    /// <summary>
    /// Tells something to the scene object of that name, as libraries do that were given no listener. From any thread; nobody may be there.
    /// </summary>
    public static void Send(string sceneObject, string method, string argument) => MainThread.Post(() =>
    {
        if (SceneObject.FindInScenes(sceneObject) is { } found) found.Get<IPlatformObject>()?.Call(method, argument);
    });

    /// <summary>The method of a class that makes an object.</summary>
    public const string New = "new";

    static readonly ConcurrentDictionary<string, IPlatformObject> classes = [];

    /// <summary>Android's own object for the game, which many of its services ask for.</summary>
    public static IPlatformObject? CurrentActivity => FindClass("com.vantor.player.VantorPlayer").Call<IPlatformObject>("currentActivity");

    public static IPlatformObject? FindClass(string name) => classes.GetValueOrDefault(name);

    /// <summary>Offers a class until the result is disposed of.</summary>
    /// <exception cref="ArgumentException">There is one of that name.</exception>
    public static IDisposable Add(string name, IPlatformObject platformClass)
    {
        if (!classes.TryAdd(name, platformClass)) throw new ArgumentException("There is a class already called " + name);
        return new Offer(new(name, platformClass));
    }

    /// <summary>For tests: nobody disposes of what was offered by one whose constructor failed.</summary>
    public static void Clear() => classes.Clear();

    /// <summary>Null where there is no such class.</summary>
    public static IPlatformObject? Create(string className, params object?[] arguments) =>
        FindClass(className)?.Call(New, arguments) as IPlatformObject;

    /// <summary>What isn't there answers with the type's default.</summary>
    public static T? Call<T>(this IPlatformObject? target, string method, params object?[] arguments) =>
        target?.Call(method, arguments) is T answer ? answer : default;

    sealed class Offer(KeyValuePair<string, IPlatformObject> offered) : IDisposable
    {
        public void Dispose() => classes.TryRemove(offered);
    }
}

/// <summary>Answers calls with a function: a listener for a library, or a class of a test's.</summary>
public sealed class PlatformListener(Func<string, object?[], object?> call) : IPlatformObject
{
    public object? Call(string method, params object?[] arguments) => call(method, arguments);
}
