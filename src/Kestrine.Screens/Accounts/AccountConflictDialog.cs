using Kestrine.Model.Accounts;

namespace Kestrine.Screens.Accounts;

/// <summary>The player's logins lead to different accounts: one is kept. Before a session, and there is no way around it.</summary>
public sealed class AccountConflictDialog : Component
{
    const string Prefab = "screens/accounts/account_conflicts_dialog";

    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] AccountConflictUI conflictUiPrefab = null!;
    [Authored] SceneObject conflicts = null!;
    [Authored] AccountConflictWarning looseProgressWarning = null!, noCloudSaveWarning = null!;

    Action<LoginBy> callback = null!;

    public LoginBy PickedLogin { get; private set; } = LoginBy.UNKNOWN;

    /// <summary>Null when it can't be shown.</summary>
    public static AccountConflictDialog? Show(DiContainer app, IReadOnlyList<LoginConflict> conflicts, Action<LoginBy> callback)
    {
        if (Assets.Load<Template>(Prefab) is not { } template) return null;
        var layer = app.Resolve<GameCanvas>()!.TransitionLayer;
        var dialog = app.Resolve<VantorFactory>()!.InstantiateFromPrefab<AccountConflictDialog>(template.Original, layer.Object);
        if (dialog) dialog.Setup(conflicts, callback);
        return dialog;
    }

    public void Setup(IReadOnlyList<LoginConflict> found, Action<LoginBy> onPicked)
    {
        callback = onPicked;
        foreach (var warning in new[] { looseProgressWarning, noCloudSaveWarning }) warning.Setup(Confirm);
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

    /// <summary>Says first what is lost with it.</summary>
    public void OnPicked(LoginBy loginBy)
    {
        PickedLogin = loginBy;
        noCloudSaveWarning.Object.Active = loginBy == LoginBy.VESKOR;
        looseProgressWarning.Object.Active = loginBy != LoginBy.VESKOR;
    }

    void Confirm()
    {
        callback(PickedLogin);
        Object.Destroy();
    }
}

/// <summary>One of the accounts, as a card to choose.</summary>
public sealed class AccountConflictUI : Component
{
    [Authored] TamberText clide = null!, loginBytext = null!;
    [Authored] UIButton button = null!;

    public void Populate(LoginConflict conflict, Action<LoginBy> onPicked)
    {
        clide.SetLocalisedText(conflict.clide);
        var text = "account-login-" + conflict.type.ToString().ToLowerInvariant();
        if (Lang.HasTran(text)) loginBytext.SetLoc(text);
        else loginBytext.SetLocalisedText(conflict.type.ToString());
        button.AddListener(() => onPicked(conflict.type));
    }
}

/// <summary>What a choice costs. Going back leaves everything open.</summary>
public sealed class AccountConflictWarning : Component
{
    [Authored] UIButton confirmButton = null!, cancelButton = null!;

    public void Setup(Action onConfirmed)
    {
        Object.Active = false;
        confirmButton.AddListener(onConfirmed);
        cancelButton.AddListener(() => Object.Active = false);
    }
}
