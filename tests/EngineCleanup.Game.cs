using Kestrine.Game.Configuration;
using Kestrine.Online.Bridge;
using Kestrine.Screens.Shell;
using Quillon.Serialisation;

// Resets what a whole game leaves behind, apart from its engine: the chosen server, the configuration that it sent, and a simulated phone.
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
