using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>Tells labels which font and material stand in for their own in the current language.</summary>
public sealed class LocalisedFonts
{
    public Font? GetLocalisedFontAsset(Font? current) => current;
    public Material? GetLocalisedFontMaterial(Material? current) => current;
}
