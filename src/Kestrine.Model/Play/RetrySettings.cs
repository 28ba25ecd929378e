namespace Kestrine.Model.Play;

[Record]
public partial class RetryGameplayTemplate : TesselItem
{
    [F(3)] public BeatmapVariantType VariantType;
    [F(4, Repeated)] public RetryGameplayOptionEntry[] Entries;
    [F(5)] public int StarCountBeforeRetryCost;
}

[Record]
public partial class RetryGameplayOptionEntry : TesselItem
{
    [F(1)] public int HardCurrencyCost;
    [F(2)] public bool CanUseVideoAd;
}
