using System.Collections.Concurrent;
using System.Xml.Linq;
using Vantor.Graphics;
using Vantor.Text;

namespace Vantor.Templates;

/// <summary>Reads templates and the pictures in them on other threads before they are needed, so that they are ready then.</summary>
public static class ReadAhead
{
    /// <summary>
    /// A class of its own, so that its static constructor doesn't hold up the process's first thread, which calls <see cref="Begin()"/>.
    /// </summary>
    static class Templates
    {
        public static readonly ConcurrentDictionary<string, bool> Seen = new();

        static Templates() => Engine.Resetting += Seen.Clear;
    }

    /// <summary>
    /// Prepares what every first frame needs, before the engine starts. On a thread of its own, since the first use of the thread pool
    /// waits until it has threads.
    /// </summary>
    public static void Begin() => Task.Factory.StartNew(static () =>
    {
        TextWarmup.WarmUp();
        Assets.Prepare<Shader>("plain");
        Assets.Prepare<Shader>("text");
    }, TaskCreationOptions.LongRunning);

    public static void Begin(string template)
    {
        if (!Engine.IsRunning) Begin();
        Task.Run(() => Read(template));
    }

    /// <summary>Frees what was read ahead, but hasn't been used by now.</summary>
    public static void End()
    {
        Templates.Seen.Clear();
        Assets.ForgetPrepared();
    }

    /// <summary>Looks up the element's component class and its members, which are cached.</summary>
    static void LookUp(string element)
    {
        try
        {
            if (TypeNames.Find(element, typeof(Component)) is { } type) AuthoredType.Of(type);
        }
        catch (FormatException) { } // reported when the template is loaded
    }

    static void Read(string id)
    {
        if (!Templates.Seen.TryAdd(id, true)) return;

        // A mistake in it is reported when the template is loaded.
        XElement? root = null;
        try { root = TemplateSource.Find(id)?.Root; }
        catch (TemplateException) { }
        if (root is null) return;

        foreach (var element in root.DescendantsAndSelf())
        {
            LookUp(element.Name.LocalName);
            foreach (var attribute in element.Attributes())
            {
                var name = attribute.Name.LocalName;
                var value = attribute.Value;
                if (name is "template" or "extends") Read(value);
                else if (value.StartsWith('@') && name.EndsWith("sprite", StringComparison.OrdinalIgnoreCase))
                {
                    if (Engine.IsRunning) Assets.Prepare<Sprite>(value[1..]);
                    // Before there is a window, the size to draw at isn't known. But reading the file already loads the code for it.
                    else if (Assets.ReadFileOf<Sprite>(value[1..]) is { } file) VectorArt.Read(file)?.Dispose();
                }
            }
        }
    }
}
