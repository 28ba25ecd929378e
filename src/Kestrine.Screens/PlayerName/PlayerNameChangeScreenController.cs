using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.PlayerName;

/// <summary>Lets the player take a name. The first one is free.</summary>
public sealed class PlayerNameChangeScreenController
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly PlayerNameChangeSystem playerNameChangeSystem = null!;

    /// <summary>Otherwise a change has to be bought first.</summary>
    public bool CanTakeNameNow => string.IsNullOrEmpty(basicInfo.Name) || playerNameChangeSystem.HasNameChangeCurrency();

    /// <summary>Ends when the player has left it.</summary>
    public IEnumerator ShowCoroutine() => screenManager.ShowDialog<PlayerNameChangeScreen>();

    /// <param name="successCallback">Whether the name is the player's now.</param>
    public void ProfileSetupComplete(string username, Action<bool> successCallback) =>
        morvicClient.Request(new RenamePlayerName_MorvicRpcReq(Config.Root) { name = username },
            result => successCallback(result.Response is RenamePlayerName_MorvicRpcResp { allowed: true }));
}
