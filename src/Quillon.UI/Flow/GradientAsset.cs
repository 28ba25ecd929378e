using System.Text;
using System.Xml.Linq;

namespace Quillon.UI.Flow;

/// <summary>
/// Colours for the four corners of an image, which several images can use. They are written as <c>&lt;GradientAsset topLeft="#FFFFFF"
/// …/&gt;</c> in a file under content/gradients/.
/// </summary>
public sealed class GradientAsset : Asset
{
    public Color topLeft = Color.White, topRight = Color.White, bottomLeft = Color.White, bottomRight = Color.White;

    static GradientAsset() =>
        Assets.Register<GradientAsset>(static (id, file) => Parse(id, Encoding.UTF8.GetString(file)), "gradients", ".xml");

    static GradientAsset Parse(string id, string text)
    {
        var element = XElement.Parse(text);
        return new()
        {
            Name = id, topLeft = Read("topLeft"), topRight = Read("topRight"), bottomLeft = Read("bottomLeft"),
            bottomRight = Read("bottomRight"),
        };

        Color Read(string corner)
        {
            if (element.Attribute(corner) is not { } attribute) return Color.White;
            return Color.TryParse(attribute.Value, out var color)
                ? color : throw new FormatException($"\"{attribute.Value}\" is no colour.");
        }
    }
}
