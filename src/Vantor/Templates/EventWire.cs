/*
 * Turns a template's `On` elements into subscriptions that call a method or property setter by
 * reflection. `Connect` resolves the text to a target, a method and an argument, lets `Attach`
 * subscribe the wire, and then records it with the host. `Copy` depends on that record: it makes
 * new wires for a copied object and attaches them to it. When the event is raised, `Call` or
 * `CallWith` picks the value and `Send` invokes the method.
 */
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Xml.Linq;

namespace Vantor.Templates;

/// <summary>A call that a template connects to a component's event: a method, its target and its argument.</summary>
sealed class EventWire(string eventName, EngineObject target, MethodInfo method, bool hasArgument, object? argument)
{
    /// <summary>The calls connected to events of objects that aren't components, such as steps of an animation.</summary>
    static readonly ConditionalWeakTable<object, List<EventWire>> Inner = [];

    /// <summary>
    /// `IgnoreCase` affects only lookups by name. `GetMethods` isn't one, so `FindMethod` matches
    /// method names exactly, but property names in any case.
    /// </summary>
    const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.IgnoreCase;

    /// <summary>
    /// Reads an element like &lt;On event="Clicked" call="#Panel.Show" arg="3"/&gt;, and connects the call to the component's event.
    /// </summary>
    internal static void Connect(object host, XElement e, TemplateScope scope, SceneObject o)
    {
        var eventName = e.Attribute("event")?.Value ?? throw new FormatException("<On> needs an \"event\".");
        var call = e.Attribute("call")?.Value ?? throw new FormatException("<On> needs a \"call\".");
        // The last dot separates the method, so the path may contain dots itself: "#Panel.Show"
        // gives "Panel" and "Show".
        var dot = call.LastIndexOf('.');
        if (!call.StartsWith('#') || dot < 1)
            throw new FormatException($"\"{call}\" should be an object and what to call on it, as in #Ok.Show.");
        var path = call[1..dot];
        var name = call[(dot + 1)..];
        var written = e.Attribute("arg")?.Value;
        var (target, method) = FindMethod(scope.Resolve(path, o), name, written is not null) ?? throw new FormatException(
            $"\"{path}\" has nothing called \"{name}\".");

        var parameter = method.GetParameters().FirstOrDefault();
        if (written is not null && parameter is null) throw new FormatException($"\"{name}\" takes no argument.");
        // Without a written argument, the parameter's default is only sent by events that carry no
        // value, since `CallWith` then passes on the event's own value.
        var argument = written is not null ? ValueReader.Read(parameter!.ParameterType, written, scope, o)
            : parameter is { HasDefaultValue: true } ? parameter.DefaultValue : null;
        var wire = new EventWire(eventName, target, method, written is not null, argument);
        // Attached before it is recorded, so a wire that fails here is never copied.
        if (!wire.Attach(host)) throw new FormatException($"{host.GetType().Name} has no event \"{eventName}\".");
        (host is Component component ? component.Wires ??= [] : Inner.GetOrCreateValue(host)).Add(wire);
    }

    /// <summary>Connects a copy's events in the same way as the original's.</summary>
    internal static void Copy(object from, object to, Func<object?, object?> copyValue)
    {
        var wires = from is Component component ? component.Wires
            : Inner.TryGetValue(from, out var inner) ? inner
            : null;
        if (wires is null) return;
        var copies = wires.ConvertAll(wire => wire.Copy(copyValue));
        if (to is Component copy) copy.Wires = copies;
        else Inner.AddOrUpdate(to, copies);
        foreach (var wire in copies) wire.Attach(to);
    }

    /// <summary>
    /// The target goes through `copyValue` too, so the caller decides which object the copy's event
    /// acts on.
    /// </summary>
    EventWire Copy(Func<object?, object?> copyValue) =>
        new(eventName, (EngineObject)copyValue(target)!, method, hasArgument, copyValue(argument));

    /// <summary>Returns the method or property setter of this name on an object or one of its components.</summary>
    static (EngineObject Target, MethodInfo Method)? FindMethod(EngineObject on, string name, bool hasArgument)
    {
        var candidates = on is SceneObject o ? o.Components.Prepend<EngineObject>(o) : [on];
        foreach (var candidate in candidates)
        {
            // Goes up class by class, because reflection on a derived class doesn't return the
            // private members of its base classes.
            for (var type = candidate.GetType(); type is not null; type = type.BaseType)
            {
                // Public methods come first. Among them, if an argument is written, Show(int)
                // comes before Show().
                var methods = type.GetMethods(Any | BindingFlags.DeclaredOnly)
                    .Where(m => m.Name == name && !m.IsGenericMethod && m.GetParameters().Length <= 1)
                    .OrderByDescending(m => m.IsPublic).ThenByDescending(m => hasArgument && m.GetParameters().Length == 1);
                if (methods.FirstOrDefault() is { } method) return (candidate, method);
                if (type.GetProperty(name, Any)?.GetSetMethod(true) is { } setter) return (candidate, setter);
            }
        }
        return null;
    }

    /// <summary>Subscribes this call to the object's event. Returns false if the object has no event with this name.</summary>
    internal bool Attach(object to)
    {
        for (var type = to.GetType(); type is not null; type = type.BaseType)
        {
            if (type.GetEvent(eventName, Any) is { } e)
            {
                // `AddEventHandler` would throw for an event whose add method isn't public, so
                // that method is invoked directly.
                e.GetAddMethod(true)!.Invoke(to, [MakeHandler(e.EventHandlerType!)]);
                return true;
            }

            var list = type.GetField(eventName, Any)?.GetValue(to) ?? type.GetProperty(eventName, Any)?.GetValue(to);
            if (list is EventList plain) plain.AddAuthored(Call);
            else if (list?.GetType() is { IsGenericType: true } listType && listType.GetGenericTypeDefinition() == typeof(EventList<>))
            {
                var add = listType.GetMethod(nameof(EventList.AddAuthored), Any)!;
                add.Invoke(list, [MakeHandler(add.GetParameters()[0].ParameterType)]);
            }
            else continue;
            return true;
        }

        // Last, the host's inline values are searched in the same way, at any depth. Those that
        // are null are skipped.
        foreach (var member in AuthoredType.Of(to.GetType()).Members)
        {
            if (member.IsInline && member.Get(to) is { } inner && Attach(inner)) return true;
        }
        return false;
    }

    /// <summary>
    /// Makes a delegate of exactly the event's type: `Call` for an Action, `CallWith&lt;int&gt;`
    /// for an Action&lt;int&gt;. The type argument must match, since a delegate that takes an int
    /// can't be bound to a method that takes an object. Delegate types that return a value fail in
    /// `CreateDelegate`.
    /// </summary>
    Delegate MakeHandler(Type type)
    {
        var parameters = type.GetMethod("Invoke")!.GetParameters();
        var handler = parameters.Length switch
        {
            0 => typeof(EventWire).GetMethod(nameof(Call), Any)!,
            1 => typeof(EventWire).GetMethod(nameof(CallWith), Any)!.MakeGenericMethod(parameters[0].ParameterType),
            _ => throw new FormatException($"\"{eventName}\" tells more than one thing, which templates can't pass on."),
        };
        return Delegate.CreateDelegate(type, this, handler);
    }

    void Call() => Send(argument);
    void CallWith<T>(T value) => Send(hasArgument ? argument : value);

    void Send(object? value)
    {
        // Tested at each call, since the target may have changed since the wire was attached.
        if (!target) return;
        // A method without parameters ignores the event's value. If the value is null and the
        // parameter is a value type, reflection passes that type's default, such as 0. Exceptions
        // reach the code that raised the event without a `TargetInvocationException` around them.
        method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? [] : [value], null);
    }
}
