namespace Kestrine.Game.Delivery.Files;

/// <summary>Finds out how much disk space is left for downloads.</summary>
public sealed class StorageInfo(GameConfig gameConfig)
{
    /// <summary>Returns the free disk space in bytes. Null if the check is disabled, or the system doesn't report the space.</summary>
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
