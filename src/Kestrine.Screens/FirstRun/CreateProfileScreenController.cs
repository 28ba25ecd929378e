using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks for a name before the menus open. This is only for testers: players are asked after their first songs.</summary>
public sealed class CreateProfileScreenController
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly PlayerNameAnalytics analytics = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    public bool Active { get; private set; }

    [Inject]
    void Listen(Signal<ContextDisabledEvent> contextDisabled) => contextDisabled.Add(_ => Shutdown());

    /// <summary>Opens the dialog without waiting for it, since the loading screen has to close first.</summary>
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

    /// <param name="successCallback">Called with whether the name was accepted.</param>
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
