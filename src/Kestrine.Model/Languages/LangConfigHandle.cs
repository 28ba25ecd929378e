namespace Kestrine.Model.Languages;

/// <summary>The server sends the texts of the player's language.</summary>
public sealed class LangConfigHandle(TesselRoot root, TesselRoot bakedRoot) : ConfigHandle<LangConfig>(root, bakedRoot)
{
    public override string PreferredVariant => Lang.Language;
}
