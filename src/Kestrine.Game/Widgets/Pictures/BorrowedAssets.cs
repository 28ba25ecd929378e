namespace Kestrine.Game.Widgets.Pictures;

public static class BorrowedAssets
{
    /// <summary>Loads an asset, whose bundle stays open until it is given back.</summary>
    /// <returns>A delegate that gives the asset back. If it is called before the asset is loaded, show isn't called.</returns>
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
