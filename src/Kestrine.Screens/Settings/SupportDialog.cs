using System.Collections;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Settings;

/// <summary>Has buttons for customer support, the help pages, legal texts, and the deletion of the account.</summary>
public sealed class SupportDialog : UIDialog
{
    const string ContactLock = "OptionsDialog_ContactCustomerSupport";

    [Inject] readonly ContactCustomerSupport contactCustomerSupport = null!;
    [Inject] readonly LegalTexts legalTexts = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject(Optional = true)] readonly KestrinePaymentsLifecycle? payments = null;
    [Inject] readonly PlayerSupport playerSupport = null!;
    [Inject] readonly Signal<PlayerSupportMessageUpdateEvent> playerSupportMessageUpdate = null!;

    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton contactSupportButton = null!;
    [Authored] TamberText? contactSupportLabel = null;
    /// <summary>Opens the help desk. If there is a help desk, this button replaces <see cref="contactSupportButton"/>.</summary>
    [Authored] UIButton playerSupportButton = null!;
    [Authored] UIButton helpPortalButton = null!;
    [Authored] UIButton termsAndConditionsButton = null!;
    [Authored] UIButton privacyPolicyButton = null!;
    [Authored] UIButton deleteAccountButton = null!;
    [Authored] UIButton restorePurchasesButton = null!;
    /// <summary>
    /// The rows of the buttons for support, for deleting the account and for restoring purchases. Each row is hidden together with its
    /// button. If a row is null, only the button itself is hidden.
    /// </summary>
    [Authored] SceneObject? contactSupport = null, playerSupportObj = null, deleteAccountRoot = null, restorePurchasesContainer = null;

    [Inject]
    void PostInjectInitialise()
    {
        AddExits(closeButtons);
        if (contactSupportLabel && !contactCustomerSupport.HasAddress) contactSupportLabel.SetLoc("support-report");
        contactSupportButton.AddListener(() =>
        {
            var sending = eventBus.LockInteraction(ContactLock);
            contactCustomerSupport.SendMessageToCustomerSupport(() => sending.Dispose());
        });

        var hasDesk = playerSupport.IsEnabled();
        Row(playerSupportObj, playerSupportButton).Active = hasDesk;
        Row(contactSupport, contactSupportButton).Active = !hasDesk;
        playerSupportButton.AddListener(() => playerSupport.OpenSupportPanel(null));
        playerSupportMessageUpdate.Add(_ => RefreshBadge(), this);

        var helpPortal = URLUtils.GetHelpPortalURL(gameConfig);
        helpPortalButton.Object.Active = hasDesk || helpPortal != "";
        helpPortalButton.AddListener(() =>
        {
            if (playerSupport.IsEnabled()) playerSupport.OpenHelpCenter();
            else URLUtils.Open(helpPortal);
        });

        termsAndConditionsButton.AddListener(legalTexts.ShowTermsOfService);
        privacyPolicyButton.AddListener(legalTexts.ShowPrivacyPolicy);
        restorePurchasesButton.AddListener(() => payments?.StartRestorePurchasesManually());
        Row(deleteAccountRoot, deleteAccountButton).Active = featureFlags.DeleteAccountEnabled;
        deleteAccountButton.AddListener(() => screenManager!.RequestDialog<RequestAccountDeletionDialog>());
    }

    /// <summary>Updates the rows. The dialog is reused, and the store may have become available since it was last open.</summary>
    protected override IEnumerator TransitionIn()
    {
        Row(restorePurchasesContainer, restorePurchasesButton).Active =
            payments is { IsReady: true } && featureFlags.IsEnabled(gameConfig!.Config.ShowRestorePurchasesButtonInSupport);
        RefreshBadge();
        return base.TransitionIn();
    }

    static SceneObject Row(SceneObject? row, UIButton button) => row ? row : button.Object;

    void RefreshBadge() =>
        playerSupportButton.EnableAlertRooster(playerSupport.GetSubMenuCount() > 0, playerSupport.GetSubMenuCount());
}
