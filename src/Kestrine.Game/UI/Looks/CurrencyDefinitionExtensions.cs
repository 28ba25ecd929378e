namespace Kestrine.Game.UI.Looks;

public static class CurrencyDefinitionExtensions
{
    /// <summary>Answers with null for a currency without an icon.</summary>
    public static void GetSprite(this CurrencyDefinition? definition, VantorFactory factory, Action<Sprite?> callback)
    {
        if (definition?.IconAsset is { } icon)
            factory.LoadAsync(icon, callback);
        else
            callback(null);
    }

    public static Color GetColour(this CurrencyDefinition definition) => GradientStringExtensions.GetColorFromHexString(definition.Colour);
}
