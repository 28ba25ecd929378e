using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;

namespace Kestrine.Screens.FirstRun;

/// <summary>The way into the menus that begins with a name. Testers choose it; players are asked after their first songs.</summary>
public sealed class CreateProfileScreenController
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly PlayerNameAnalytics analytics = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    public bool Active { get; private set; }

    [Inject]
    void Listen(Signal<ContextDisabledEvent> contextDisabled) => contextDisabled.Add(_ => Shutdown());

    /// <summary>Doesn't wait for the dialog: the loading screen has to go first.</summary>
    public IEnumerator ShowCoroutine()
    {
        if (Active)
        {
            Logger.ErrorCh("CreateProfileFlow", 0, GetType().Name, ".StartFlow() called while previous flow was still active.");
            yield break;
        }

        Active = true;
        screenManager.RequestScreen<CreateProfileScreen>(screen =>
        {
            if (screen) screen.Enter();
            else
            {
                End();
                mainMenuController.Open(MainMenuModel.Tab.Main);
            }
        });
    }

    /// <summary>Ends the flow without closing the screen.</summary>
    public void End() => Active = false;

    public void Shutdown() => End();

    /// <param name="successCallback">Whether the name is the player's now.</param>
    public void ProfileSetupComplete(string username, Action<bool> successCallback)
    {
        analytics.TrackSent();
        morvicClient.Request(new SetPlayerName_MorvicRpcReq(Config.Root) { name = username }, result =>
        {
            var isAllowed = result.Response is SetPlayerName_MorvicRpcResp { allowed: true };
            if (isAllowed)
            {
                analytics.TrackFirstName();
                CheatUtilsAppLevel.SetNeedToSetName(false);
            }
            successCallback(isAllowed);
        });
    }
}
