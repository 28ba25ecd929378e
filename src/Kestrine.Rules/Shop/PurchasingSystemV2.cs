namespace Kestrine.Rules.Shop;

/// <summary>Buys offers, and keeps the songs promised to pending purchases valid.</summary>
public sealed class PurchasingSystemV2
{
    public enum CanPurchaseStatus { Success = 0, Fail = 1 }

    public readonly record struct CanPurchaseResult(CanPurchaseStatus Status, string? ErrorMessage)
    {
        public bool IsSuccessful => Status == CanPurchaseStatus.Success;
        public static CanPurchaseResult CreateSuccess() => default;
        public static CanPurchaseResult CreateFail(string error) => new(CanPurchaseStatus.Fail, error);
    }

    public void Cmd_EnsureAllocatedBeatmapsValid() { } // empty yet
}
