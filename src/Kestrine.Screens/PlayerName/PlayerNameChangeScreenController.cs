using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.PlayerName;

/// <summary>Lets the player take a name. The first one is free.</summary>
public sealed class PlayerNameChangeScreenController
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserBasicInfo basicInfo = null!;
    [Inject] readonly PlayerNameChangeSystem playerNameChangeSystem = null!;
    [Inject] readonly PlayerNameAnalytics analytics = null!;
    [Inject] readonly CreateProfileScreenModel createProfileModel = null!;
    [Inject] readonly Signal<PlayerNameChangedEvent> playerNameChanged = null!;
    [Inject] readonly Signal<ShopContentsRequiresRefreshEvent> shopContentsChanged = null!;

    /// <summary>Whether the player can enter a name now: their first, or one for which they have a name change.</summary>
    public bool CanTakeNameNow => string.IsNullOrEmpty(basicInfo.Name)
        || playerNameChangeSystem.CanChangeName() && playerNameChangeSystem.HasNameChangeCurrency();

    /// <summary>Ends when the player has left it.</summary>
    public IEnumerator ShowCoroutine() => screenManager.ShowDialog<PlayerNameChangeScreen>();

    /// <param name="successCallback">Called with true if the player has the name now.</param>
    public void ProfileSetupComplete(string username, Action<bool> successCallback)
    {
        var isFirst = string.IsNullOrEmpty(basicInfo.Name);
        analytics.TrackSent();
        morvicClient.Request(new RenamePlayerName_MorvicRpcReq(Config.Root) { name = username }, result =>
        {
            var isAllowed = result.Response is RenamePlayerName_MorvicRpcResp { allowed: true };
            if (isAllowed && isFirst) analytics.TrackFirstName();
            if (isAllowed) createProfileModel.SetDefaultUsername(username);
            successCallback(isAllowed);
            playerNameChanged.Dispatch(default);
            // The shop sells the next name change.
            shopContentsChanged.Dispatch(default);
        });
    }
}
