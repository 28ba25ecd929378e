namespace Kestrine.Model.Languages;

/// <summary>Loads the game's texts, which the server sends in the player's language.</summary>
public sealed class LangConfigHandle(TesselRoot root, TesselRoot bakedRoot) : ConfigHandle<LangConfig>(root, bakedRoot)
{
    public override string PreferredVariant => Lang.Language;
}
