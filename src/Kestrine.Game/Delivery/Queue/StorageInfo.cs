namespace Kestrine.Game.Delivery.Queue;

public static class StorageInfo
{
    /// <summary>How much the disk of the downloads still takes. Null when nobody knows, or wants to.</summary>
    public static long? GetAvailableDiskSpaceBytes()
    {
        if (Config.GameConfig.AssetStreaming is not { StorageCheckEnabledAndroid: true }) return null;
        try { return new DriveInfo(Engine.Platform.DataFolder).AvailableFreeSpace; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Logger.WarnCh("Loading", 20, "Can't get access to the amount of free disk space remaining ", e.Message);
            return null;
        }
    }
}
