using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.PlayerName;

/// <summary>Lets the player enter a name, and requests it from the server. The first name is free.</summary>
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

    /// <summary>Whether the player can enter a name now: their first one, or another one if they have a name change.</summary>
    public bool CanTakeNameNow => string.IsNullOrEmpty(basicInfo.Name)
        || playerNameChangeSystem.CanChangeName() && playerNameChangeSystem.HasNameChangeCurrency();

    /// <summary>Shows the dialog for a new name. Ends when the player has closed it.</summary>
    public IEnumerator ShowCoroutine() => screenManager.ShowDialog<PlayerNameChangeScreen>();

    /// <param name="successCallback">Called with true if the player has the name now, otherwise with false.</param>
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
            // The shop has to be updated, since it shows when the player can change the name again.
            shopContentsChanged.Dispatch(default);
        });
    }
}
