using Kestrine.Game.Configuration;
using Kestrine.Online.Bridge;
using Kestrine.Screens.Shell;
using Quillon.Serialisation;

// What whole games leave beside their engine: a server, what it sent, and a pretended phone.
sealed partial class EngineCleanup
{
    readonly (string, AppConfig.AppConnectivityType) shipped = (AppConfig.EndPointName, AppConfig.AppConnectivity);

    partial void ForgetGame()
    {
        PlatformBridge.Clear();
        GameStart.Services = new();
        (AppConfig.EndPointName, AppConfig.AppConnectivity) = shipped;
        ConfigFiles.CacheFolder = "";
        Config.ReadFromContent();
        Config.ResetConfigs();
    }
}
