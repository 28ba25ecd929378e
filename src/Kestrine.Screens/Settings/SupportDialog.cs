using System.Collections;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Support;

namespace Kestrine.Screens.Settings;

/// <summary>Where help is.</summary>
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
    [Authored] TamberText contactSupportLabel = null!;
    /// <summary>An outside help desk takes the place of mails.</summary>
    [Authored] UIButton playerSupportButton = null!;
    [Authored] UIButton helpPortalButton = null!;
    [Authored] UIButton termsAndConditionsButton = null!;
    [Authored] UIButton deleteAccountButton = null!;
    [Authored] UIButton restorePurchasesButton = null!;

    [Inject]
    void PostInjectInitialise()
    {
        AddExits(closeButtons);
        if (!contactCustomerSupport.HasAddress) contactSupportLabel.SetLoc("support-report");
        contactSupportButton.AddListener(() =>
        {
            var sending = eventBus.LockInteraction(ContactLock);
            contactCustomerSupport.SendMessageToCustomerSupport(() => sending.Dispose());
        });
        var hasDesk = playerSupport.IsEnabled();
        playerSupportButton.Object.Active = hasDesk;
        contactSupportButton.Object.Active = !hasDesk;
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
        restorePurchasesButton.AddListener(() => payments?.StartRestorePurchasesManually());
        deleteAccountButton.Object.Active = featureFlags.DeleteAccountEnabled;
        deleteAccountButton.AddListener(() => screenManager!.RequestDialog<RequestAccountDeletionDialog>());
    }

    /// <summary>The dialog is kept, and the store may have answered since it was last seen.</summary>
    protected override IEnumerator TransitionIn()
    {
        restorePurchasesButton.Object.Active =
            payments is { IsReady: true } && featureFlags.IsEnabled(gameConfig!.Config.ShowRestorePurchasesButtonInSupport);
        RefreshBadge();
        return base.TransitionIn();
    }

    void RefreshBadge() =>
        playerSupportButton.EnableAlertRooster(playerSupport.GetSubMenuCount() > 0, playerSupport.GetSubMenuCount());
}
