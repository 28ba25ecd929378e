using System.Collections;
using System.Runtime.CompilerServices;
using Vantor.Animation;
using Vantor.Templates;

namespace Vantor;

/// <summary>Copies object trees. Only authored fields are copied. References within the tree point into the copy.</summary>
static class Copying
{
    /// <summary>
    /// The members to copy from each template, for each of its components. The first copy finds the members that differ from those of a new
    /// component. Templates never change, so later copies use the same list.
    /// </summary>
    static readonly ConditionalWeakTable<SceneObject, List<AuthoredMember[]>> Templates = [];

    internal static void AddTemplate(SceneObject original) => Templates.Add(original, []);

    internal static SceneObject CopyTree(SceneObject tree)
    {
        var copies = new Dictionary<EngineObject, EngineObject>(ReferenceEqualityComparer.Instance);
        var copy = CopyObjects(tree, null, copies);

        Templates.TryGetValue(tree, out var written);
        var index = 0;
        foreach (var (from, to) in copies)
        {
            if (from is not Component) continue;
            var members = AuthoredType.Of(from.GetType()).Members;
            if (written is not null)
            {
                if (index == written.Count) written.Add(Array.FindAll(members, member => CopyUnlessThere(member, from, to, copies)));
                else foreach (var member in written[index]) CopyMember(member, from, to, copies);
                index++;
            }
            else foreach (var member in members) CopyMember(member, from, to, copies);

            EventWire.Copy(from, to, value => CopyValue(value, copies));
        }
        return copy;
    }

    static SceneObject CopyObjects(SceneObject from, SceneObject? parent, Dictionary<EngineObject, EngineObject> copies)
    {
        var to = SceneObject.Dormant(from.Name, from.Active);
        if (parent is not null) to.SetParent(parent, keepWorldPlacement: false);
        to.Layer = from.Layer;
        to.LocalRotation = from.LocalRotation;
        to.LocalScale = from.LocalScale;
        if (from.Placement is null) to.LocalPosition = from.LocalPosition;
        copies[from] = to;
        for (var i = 0; i < from.Components.Count; i++) copies[from.Components[i]] = CopyComponent(from.Components, i, to);
        foreach (var child in from.Children) CopyObjects(child, to, copies);
        return to;
    }

    /// <summary>
    /// Returns the component of <paramref name="to"/> that corresponds to the one at <paramref name="index"/>. Adds it, unless another
    /// component has already added it.
    /// </summary>
    static Component CopyComponent(IReadOnlyList<Component> from, int index, SceneObject to)
    {
        var type = from[index].GetType();
        var before = 0;
        for (var i = 0; i < index; i++) if (from[i].GetType() == type) before++;
        foreach (var present in to.Components)
        {
            if (present.GetType() == type && before-- == 0) return present;
        }
        return to.Add(type);
    }

    static void CopyMembers(object from, object to, Dictionary<EngineObject, EngineObject> copies)
    {
        foreach (var member in AuthoredType.Of(from.GetType()).Members) CopyMember(member, from, to, copies);
        EventWire.Copy(from, to, value => CopyValue(value, copies));
    }

    static void CopyMember(AuthoredMember member, object from, object to, Dictionary<EngineObject, EngineObject> copies)
    {
        if (!IsEventList(member.Type)) member.Set(to, CopyValue(member.Get(from), copies));
    }

    /// <summary>
    /// Copies a member unless the new object already has the same value, and returns whether it was copied. Properties are always copied,
    /// since their setters may do more than store the value.
    /// </summary>
    static bool CopyUnlessThere(AuthoredMember member, object from, object to, Dictionary<EngineObject, EngineObject> copies)
    {
        if (IsEventList(member.Type) || !member.IsProperty && IsSame(member.Get(from), member.Get(to))) return false;
        CopyMember(member, from, to, copies);
        return true;
    }

    static bool IsSame(object? value, object? other) => value switch
    {
        null or string or ValueType => Equals(value, other),
        ICollection { Count: 0 } => other is ICollection { Count: 0 } && value.GetType() == other.GetType(),
        _ => false,
    };

    static object? CopyValue(object? value, Dictionary<EngineObject, EngineObject> copies)
    {
        switch (value)
        {
            case null or string: return value;
            case EngineObject o:
                if (copies.TryGetValue(o, out var copy)) return copy;
                return o.IsDestroyed ? null : o;
            case Gradient g: return new Gradient([.. g.ColorKeys], [.. g.AlphaKeys]) { Fixed = g.Fixed };
            case Array array:
                var newArray = (Array)array.Clone();
                if (!IsPlain(array.GetType().GetElementType()!))
                {
                    for (var i = 0; i < array.Length; i++) newArray.SetValue(CopyValue(array.GetValue(i), copies), i);
                }
                return newArray;
            case IList list when list.GetType().IsGenericType:
                var newList = (IList)Activator.CreateInstance(list.GetType())!;
                foreach (var item in list) newList.Add(CopyValue(item, copies));
                return newList;
        }

        var type = value.GetType();
        if (IsPlain(type) || AuthoredType.Of(type).Members.Length == 0) return value;
        var newValue = Activator.CreateInstance(type, nonPublic: true)!;
        CopyMembers(value, newValue, copies);
        return newValue;
    }

    static bool IsEventList(Type type) =>
        type == typeof(EventList) || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(EventList<>);
    static bool IsPlain(Type type) => type.IsPrimitive || type.IsEnum || type == typeof(string);
}
