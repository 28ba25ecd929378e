namespace Kestrine.Screens.Rewards;

/// <summary>A screen with a place of its own that currencies fly from when nobody names another one.</summary>
public interface ICurrencySource
{
    UIRect? CurrencyCollectTransform { get; }
}
