using Kestrine.Model.Accounts;

namespace Kestrine.Screens.Accounts;

/// <summary>
/// Asks the player which account to keep when their logins lead to different ones. Shown before a session, and can't be skipped.
/// </summary>
public sealed class AccountConflictDialog : Component
{
    const string Prefab = "screens/accounts/account_conflicts_dialog";

    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] AccountConflictUI conflictUiPrefab = null!;
    [Authored] SceneObject conflicts = null!;
    [Authored] SceneObject looseProgressWarning = null!, noCloudSaveWarning = null!;
    /// <summary>The buttons of the two warnings. Which warning is shown depends on the chosen account.</summary>
    [Authored] UIButton[] confirmButtons = [], cancelButtons = [];

    Action<LoginBy> callback = null!;

    public LoginBy PickedLogin { get; private set; } = LoginBy.UNKNOWN;

    /// <summary>Returns null if the dialog can't be shown.</summary>
    public static AccountConflictDialog? Show(DiContainer app, IReadOnlyList<LoginConflict> conflicts, Action<LoginBy> callback)
    {
        if (Assets.Load<Template>(Prefab) is not { } template) return null;
        var layer = app.Resolve<GameCanvas>()!.TransitionLayer;
        var dialog = app.Resolve<VantorFactory>()!.InstantiateFromPrefab<AccountConflictDialog>(template.Original, layer.Object);
        if (dialog) dialog.Setup(conflicts, callback);
        return dialog;
    }

    [Inject]
    void Listen()
    {
        confirmButtons.TryAddListener(OnPicked);
        cancelButtons.TryAddListener(Cancel);
    }

    public void Setup(IReadOnlyList<LoginConflict> found, Action<LoginBy> onPicked)
    {
        callback = onPicked;
        Cancel();
        conflictUiPrefab.Object.Active = false;
        foreach (var card in conflicts.Children.Where(card => card != conflictUiPrefab.Object).ToList()) card.Destroy();
        Object.Active = true;
        foreach (var conflict in found)
        {
            var card = vantorFactory.InstantiateFromPrefab(conflictUiPrefab, conflicts)!;
            card.Object.Active = true;
            card.Populate(conflict, OnPicked);
        }
    }

    /// <summary>Shows the warning for the chosen account: progress isn't saved in the cloud, or this device's progress is lost.</summary>
    public void OnPicked(LoginBy loginBy)
    {
        PickedLogin = loginBy;
        noCloudSaveWarning.Active = loginBy == LoginBy.VESKOR;
        looseProgressWarning.Active = loginBy != LoginBy.VESKOR;
    }

    /// <summary>Closes the warning. The player can still choose either account.</summary>
    public void Cancel()
    {
        looseProgressWarning.Active = false;
        noCloudSaveWarning.Active = false;
    }

    /// <summary>Confirms the chosen account after the player has seen the warning.</summary>
    public void OnPicked()
    {
        callback(PickedLogin);
        Close();
    }

    public void Close() => Object.Destroy();
}

/// <summary>One of the accounts, as a card to choose.</summary>
public sealed class AccountConflictUI : Component
{
    [Authored] TamberText clide = null!, loginBytext = null!;
    /// <summary>Chooses this account. If null, the template itself calls <see cref="Picked"/>.</summary>
    [Authored] UIButton? button = null;

    LoginConflict conflict = null!;
    Action<LoginBy> onPicked = null!;

    [Inject]
    void Listen() => button.TryAddListener(Picked);

    public void Populate(LoginConflict conflict, Action<LoginBy> onPicked)
    {
        this.conflict = conflict;
        this.onPicked = onPicked;
        clide.SetLocalisedText(conflict.clide);
        var text = "account-login-" + conflict.type.ToString().ToLowerInvariant();
        if (Lang.HasTran(text)) loginBytext.SetLoc(text);
        else loginBytext.SetLocalisedText(conflict.type.ToString());
    }

    public void Picked() => onPicked(conflict.type);
}
