using System.Globalization;
using System.Xml.Linq;

namespace Vantor.Graphics;

/// <summary>
/// Reads a material from a file under content/materials/ with one element: <c>&lt;Material shader="tile" queue="3010" blend="Additive"
/// _Color="#FF6B5E" _MainTex="@notes/tile" _Glow="0.5"/&gt;</c>.
/// </summary>
static class MaterialLoader
{
    public static Material Load(string id, byte[] file)
    {
        var element = XDocument.Load(new MemoryStream(file)).Root!;
        var material = new Material(Assets.Load<Shader>((string?)element.Attribute("shader") ?? "plain")) { Name = id };
        foreach (var attribute in element.Attributes()) Set(material, attribute.Name.LocalName, attribute.Value);
        return material;
    }

    static void Set(Material material, string name, string value)
    {
        switch (name)
        {
            case "shader": break;
            case "queue": material.Queue = int.Parse(value, CultureInfo.InvariantCulture); break;
            case "blend": material.Blend = Enum.Parse<BlendMode>(value); break;
            case "cull": material.Cull = Enum.Parse<CullMode>(value); break;
            case "depth":
                material.TestsDepth = value != "off";
                material.WritesDepth = value == "write";
                break;
            case ['_', ..]: SetProperty(material.Properties, Shader.Property(name), value); break;
            default: throw new FormatException($"a material has no \"{name}\".");
        }
    }

    static void SetProperty(PropertyBlock properties, int property, string value)
    {
        if (value.StartsWith('@')) properties.Set(property, Assets.Load<Texture>(value[1..]));
        else if (value.StartsWith('#'))
            properties.Set(
                property,
                (Vector4)(Color.TryParse(value, out var color) ? color : throw new FormatException($"\"{value}\" is no colour.")));
        else
        {
            var vector = new Vector4();
            var words = value.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length > 4) throw new FormatException($"\"{value}\" has more than four numbers.");
            for (var i = 0; i < words.Length; i++) vector[i] = float.Parse(words[i], CultureInfo.InvariantCulture);
            properties.Set(property, vector);
        }
    }
}
