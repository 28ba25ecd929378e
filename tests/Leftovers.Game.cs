using Kestrine.Game.Configuration;
using Kestrine.Screens.Shell;
using Quillon.Serialisation;

// What whole games leave beside their engine: a server, and what it sent.
sealed partial class Leftovers
{
    readonly (string, AppConfig.AppConnectivityType) shipped = (AppConfig.EndPointName, AppConfig.AppConnectivity);

    partial void ForgetGame()
    {
        GameStart.Services = new();
        (AppConfig.EndPointName, AppConfig.AppConnectivity) = shipped;
        ConfigFiles.CacheFolder = "";
        Config.ReadFromContent();
        Config.ResetConfigs();
    }
}
