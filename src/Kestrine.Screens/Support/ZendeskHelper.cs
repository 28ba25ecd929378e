using System.Collections;
using System.Globalization;

namespace Kestrine.Screens.Support;

/// <summary>Loads the help desk's library, and passes all calls on to it.</summary>
public sealed class ZendeskHelper(VantorFactory vantorFactory, GameConfig gameConfig, IBackButton backButton)
{
    const string AnotherPlayerKey = "HelpDeskIsOfAnother";

    IHelpDesk? desk;
    SceneObject? deskObject;
    Action<List<string>>? roosters;
    Action? onCloseCallback;
    /// <summary>
    /// Counts the calls that start or stop the help desk. If this changes while <see cref="SetUp"/> is waiting, the player has left the
    /// menus in the meantime.
    /// </summary>
    int visits;
    /// <summary>
    /// Whether the data that the library has stored belongs to another player. This is saved, since the library may not start again before
    /// the next run of the game.
    /// </summary>
    static bool BelongsToAnotherPlayer
    {
        get => Prefs.GetInt(AnotherPlayerKey) != 0;
        set
        {
            if (value == BelongsToAnotherPlayer) return;
            Prefs.SetInt(AnotherPlayerKey, value ? 1 : 0);
            Prefs.Save();
        }
    }

    public bool IsEnabled { get; private set; }

    public IEnumerator SetUp(Action<List<string>> roosters, string zendeskUserToken)
    {
        this.roosters = roosters;
        if (gameConfig.UIConfig.MiscUI.Zendesk is not { } asset) yield break;

        var visit = ++visits;
        IHelpDesk? loaded = null;
        yield return vantorFactory.InstantiateFromVantorAssetAsyncCoroutine<IHelpDesk>(asset, copy => loaded = copy);
        if (loaded is not Component { Object: var loadedObject }) yield break;
        if (visit != visits)
        {
            loadedObject.Destroy();
            yield break;
        }

        desk = loaded;
        deskObject = loadedObject;
        desk.Opened += Pause;
        desk.Left += Resume;
        desk.SetLocale(LocaleKeysMap.GetZendeskLang());

        while (visit == visits && desk.Status < HelpDeskStatus.Initialised) yield return null;
        if (visit != visits) yield break;
        IsEnabled = desk.Status == HelpDeskStatus.Initialised;
        if (!IsEnabled) yield break;

        if (BelongsToAnotherPlayer) desk.ClearStorage();
        BelongsToAnotherPlayer = false;
        desk.SetPlayer(zendeskUserToken);
        desk.SetHelpCentreLocale(desk.CurrentLocale.ToLowerInvariant());
        desk.AskForUpdates(GetRequestUpdatesCallback);
    }

    public void Clean()
    {
        visits++;
        IsEnabled = false;
        onCloseCallback = null;
        if (desk is null) return;
        desk.Opened -= Pause;
        desk.Left -= Resume;
        // The player may still be in the help desk. Nothing will report when they leave it, so the back button is enabled now.
        backButton.Enable();
        if (deskObject) deskObject.Destroy();
        desk = null;
        deskObject = null;
    }

    public void GetRequestUpdatesCallback(IReadOnlyList<HelpDeskRequest>? response)
    {
        if (response is { Count: > 0 })
            roosters?.Invoke([.. response.Select(static request => StringBuild(request.id, request.newComments))]);
    }

    public static string StringBuild(string id, int commentCount) => $"{id}:{commentCount.ToString(CultureInfo.InvariantCulture)}";

    public void SetInvisibleCustomFields(IReadOnlyDictionary<long, string?> fields) => desk?.SetInvisibleCustomFields(fields);

    public void OpenSupportPanel(Action? onCloseCallback)
    {
        this.onCloseCallback = onCloseCallback;
        desk?.OpenSupport();
    }

    public void OpenHelpCenter()
    {
        onCloseCallback = null;
        desk?.OpenHelpCentre();
    }

    /// <summary>Deletes the library's data about the player: immediately if the library is loaded, otherwise when it next starts.</summary>
    public void ClearLocalStoredAccount()
    {
        BelongsToAnotherPlayer = desk is null;
        desk?.ClearStorage();
    }

    public void Pause() => backButton.Disable();

    public void Resume()
    {
        var callback = onCloseCallback;
        onCloseCallback = null;
        callback?.Invoke();
        backButton.Enable();
    }
}
