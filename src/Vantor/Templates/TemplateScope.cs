namespace Vantor.Templates;

/// <summary>
/// The objects and components to which "#Name" can refer within a template's text: objects by their names, and everything with an id. Parts
/// of nested templates are found through their object: "#Ok/Label".
/// </summary>
sealed class TemplateScope(SceneObject root)
{
    readonly Dictionary<string, EngineObject> ids = [];
    readonly List<SceneObject> objects = [root];
    readonly Dictionary<SceneObject, TemplateScope> nested = new(ReferenceEqualityComparer.Instance);

    internal void Add(SceneObject o, TemplateScope? inside = null)
    {
        objects.Add(o);
        if (inside is not null) nested[o] = inside;
    }

    internal void AddId(string id, EngineObject o)
    {
        if (!ids.TryAdd(id, o)) throw new FormatException($"the id \"{id}\" is taken already.");
    }

    /// <summary>
    /// Finds an object or component by its path. Searches near <paramref name="from"/> first, so that repeated parts can use the same
    /// names.
    /// </summary>
    internal EngineObject Resolve(string path, SceneObject from)
    {
        if (path is "" or ".") return from;
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        var found = ids.TryGetValue(name, out var marked) ? marked : FindNamed(name, from)
            ?? throw new FormatException($"there is no \"{name}\" here.");
        if (slash < 0) return found;

        var rest = path[(slash + 1)..];
        if (found is not SceneObject o) throw new FormatException($"\"{name}\" has nothing below it.");
        if (nested.TryGetValue(o, out var inside)) return inside.Resolve(rest, o);
        return o.Find(rest) ?? throw new FormatException($"there is no \"{rest}\" below \"{name}\".");
    }

    SceneObject? FindNamed(string name, SceneObject from)
    {
        for (var around = from; around is not null; around = around.Parent)
        {
            SceneObject? found = null;
            foreach (var o in objects)
            {
                if (o.Name != name || !o.IsChildOf(around)) continue;
                if (found is not null) throw new FormatException($"there are several \"{name}\": give the one that is meant an id.");
                found = o;
            }
            if (found is not null) return found;
        }
        return null;
    }
}
