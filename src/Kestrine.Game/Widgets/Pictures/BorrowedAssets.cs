namespace Kestrine.Game.Widgets.Pictures;

public static class BorrowedAssets
{
    /// <summary>Loads an asset, and keeps its bundle open until the asset is released.</summary>
    /// <returns>A delegate that releases the asset. If it is called before the asset is loaded, show isn't called.</returns>
    public static Action Borrow<T>(this TesselAssetLoader assetLoader, VantorAsset asset, Action<T?> show) where T : Asset
    {
        TesselAssetObjectWrapper<T>? held = null;
        var isGivenBack = false;
        assetLoader.LoadObjectAsync<T>(asset, result =>
        {
            held = result.Object;
            if (isGivenBack) held?.Dispose();
            else show(held?.Object);
        });
        return () =>
        {
            isGivenBack = true;
            held?.Dispose();
        };
    }
}
