using System.Collections.Concurrent;
using System.Xml.Linq;
using Vantor.Graphics;
using Vantor.Text;

namespace Vantor.Templates;

/// <summary>Reads templates and their pictures on other threads before they are needed.</summary>
public static class ReadAhead
{
    /// <summary>
    /// The templates that have been read ahead. They are in a separate class, so that its static constructor doesn't delay the process's
    /// first thread, which calls <see cref="Begin()"/>.
    /// </summary>
    static class Templates
    {
        public static readonly ConcurrentDictionary<string, bool> Seen = new();

        static Templates() => Engine.Resetting += Seen.Clear;
    }

    /// <summary>
    /// Prepares everything that the first frame always needs, before the engine starts. This uses a thread of its own, since the thread
    /// pool would first have to create its threads.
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

    /// <summary>Frees everything that was read in advance, but hasn't been used so far.</summary>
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

        // A mistake in the template is reported when it is loaded.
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
                    // Before there is a window, the size at which to draw isn't known. But reading the file already loads the code that is
                    // needed later.
                    else if (Assets.ReadFileOf<Sprite>(value[1..]) is { } file) VectorArt.Read(file)?.Dispose();
                }
            }
        }
    }
}
