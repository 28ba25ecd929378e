namespace Vantor.Templates;

/// <summary>A tree of objects authored as text under content/templates/, ready to be copied into a scene.</summary>
public sealed class Template : Asset
{
    /// <summary>
    /// Makes a copy. Order: objects and components are made inactive, fields set, validation hooks run, then
    /// <paramref name="prepare"/> (injection), then parent and activity, and with them the created callbacks.
    /// </summary>
    public SceneObject Instantiate(SceneObject? parent = null, Action<SceneObject>? prepare = null) => throw null!;
    /// <summary>A component on the template's own root, to read its authored fields; the template itself is never active.</summary>
    public T? Get<T>() where T : class => throw null!;
    /// <summary>The dormant original. Copy it; don't change it.</summary>
    public SceneObject Original => throw null!;

    /// <summary>Reads a template from text; mistakes name file and line.</summary>
    public static Template Parse(string id, string xml) => throw null!;
}

/// <summary>A mistake in a template's text.</summary>
public sealed class TemplateException(string file, int line, string message) : Exception($"{file}({line}): {message}")
{
    public string File => file;
    public int Line => line;
}
