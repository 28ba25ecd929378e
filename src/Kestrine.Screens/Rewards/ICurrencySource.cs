namespace Kestrine.Screens.Rewards;

/// <summary>A screen from which currencies fly, unless <see cref="CurrencyCollector"/> was given another place.</summary>
public interface ICurrencySource
{
    UIRect? CurrencyCollectTransform { get; }
}
