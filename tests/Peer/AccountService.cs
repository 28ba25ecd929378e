namespace Kestrine.Peer;

/// <summary>Tells games that players can sign in with the parent firm's account service.</summary>
static class AccountService
{
    public static void Offer()
    {
        Config.GameConfigHandle.Reload();
        var shipped = ConfigFiles.ReadBaked;
        var config = ProtoItem.FromBytes<GameConfig>(shipped(nameof(GameConfig))!, new TesselRoot());
        config.RegisterToRoot(config.Root, true);
        config.Config.HYIDEnabled = [new(config.Root)];
        var bytes = config.ToBytes();
        ConfigFiles.ReadBaked = name => name == nameof(GameConfig) ? bytes : shipped(name);
        Config.GameConfigHandle.UnloadBaked();
        Config.GameConfigHandle.Reload();
    }
}
