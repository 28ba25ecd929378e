/*
 * Fetches a currency's icon, raw texture and colour from its definition. Both picture getters go
 * through Load, which calls back with null before it returns if the definition or asset is
 * missing.
 */
namespace Kestrine.Game.UI.Looks;

public static class CurrencyDefinitionExtensions
{
    // The callbacks get null for a currency without an icon

    public static void GetSprite(this CurrencyDefinition? definition, VantorFactory factory, Action<Sprite?> callback) =>
        Load(definition?.IconAsset, factory, callback);
    public static void GetRawTexture(this CurrencyDefinition? definition, VantorFactory factory, Action<Texture?> callback) =>
        Load(definition?.IconRawTextureAsset, factory, callback);

    static void Load<T>(VantorAsset? icon, VantorFactory factory, Action<T?> callback) where T : Asset
    {
        if (icon != null)
            factory.LoadAsync(icon, callback);
        else
            callback(null);
    }

    /// <summary>
    /// Unlike the picture getters, this needs a definition that isn't null.
    /// </summary>
    public static Color GetColour(this CurrencyDefinition definition) => GradientStringExtensions.GetColorFromHexString(definition.Colour);
}
