namespace Kestrine.Model.Play;

[Record]
public partial class RetryGameplayTemplate : TesselItem
{
    [F(3)] public BeatmapVariantType VariantType;
    [F(4, Repeated)] public RetryGameplayOptionEntry[] Entries;
    /// <summary>Continuing after a failure is free until the song has given this many stars.</summary>
    [F(5)] public int StarCountBeforeRetryCost;
}

[Record]
public partial class RetryGameplayOptionEntry : TesselItem
{
    [F(1)] public int HardCurrencyCost;
    [F(2)] public bool CanUseVideoAd;
}
