using System.Collections;
using System.Globalization;

namespace Kestrine.Screens.Support;

/// <summary>Starts the help desk's library and speaks to it.</summary>
public sealed class ZendeskHelper(VantorFactory vantorFactory, GameConfig gameConfig, IBackButton backButton)
{
    const string OfAnotherKey = "HelpDeskIsOfAnother";

    IHelpDesk? desk;
    SceneObject? deskObject;
    Action<List<string>>? roosters;
    Action? onCloseCallback;
    /// <summary>Counts starts and stops, so that a start notices if the menus were left meanwhile.</summary>
    int visits;
    /// <summary>
    /// Whether the data that the library has stored belongs to another player. Saved, since the library may only start again in the next
    /// run of the game.
    /// </summary>
    static bool IsOfAnother
    {
        get => Prefs.GetInt(OfAnotherKey) != 0;
        set
        {
            if (value == IsOfAnother) return;
            Prefs.SetInt(OfAnotherKey, value ? 1 : 0);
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

        if (IsOfAnother) desk.ClearStorage();
        IsOfAnother = false;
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
        // The player may still be in the help desk, and nothing will report any more when they leave it.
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

    /// <summary>Makes the library forget the player: at once if it is loaded, or else when it starts next time.</summary>
    public void ClearLocalStoredAccount()
    {
        IsOfAnother = desk is null;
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
