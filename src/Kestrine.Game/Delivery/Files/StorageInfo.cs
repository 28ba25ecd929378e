namespace Kestrine.Game.Delivery.Files;

/// <summary>How much room there is for downloads.</summary>
public sealed class StorageInfo(GameConfig gameConfig)
{
    /// <summary>Null when the check is disabled, or the system doesn't tell.</summary>
    public long? GetAvailableDiskSpaceBytes()
    {
        if (gameConfig.AssetStreaming is not { StorageCheckEnabledAndroid: true }) return null;
        try { return new DriveInfo(Path.GetFullPath(Engine.Platform.DataFolder)).AvailableFreeSpace; }
        catch (Exception e)
        {
            Logger.WarnWithCode(
                "Loading", ErrorCodes.StorageInfoGetSpace, "Can't get access to the amount of free disk space remaining", e);
            return null;
        }
    }
}
