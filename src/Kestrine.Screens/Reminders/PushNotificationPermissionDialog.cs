using Kestrine.Game.Reminders;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.Reminders;

/// <summary>Asks whether the game may notify the player when a box is ready. As an example, it shows the box that takes longest.</summary>
public sealed class PushNotificationPermissionDialog : UIDialog
{
    [Inject] readonly UserCampaignGachaBoxSlots userCampaignGachaBoxSlots = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxSystem = null!;
    [Inject] readonly AskPushNotificationHandling pushNotificationHandling = null!;

    [Authored] UIButton? closeButton = null;
    [Authored] UIButton? allowButton = null;
    [Authored] DynamicContextImage? gachaBoxImage = null;
    [Authored] TimeElement? countdownElement = null;
    [Authored] TamberText boxName = null!;

    protected override void OnStarted()
    {
        AddExits(OnAllowClicked, allowButton);
        AddExits(OnCloseClicked, closeButton);
        var slot = userCampaignGachaBoxSlots.ActiveSlots
            .Where(slot => campaignGachaBoxSystem.IsCountingDown(slot.template) && CampaignGachaBoxesSystem.SlotHasGachaBox(slot))
            .MaxBy(slot => campaignGachaBoxSystem.GetCountdownEndTime(slot.template));
        if (slot?.gachaBox is not { } box)
        {
            if (gachaBoxImage) gachaBoxImage.Object.Active = false;
            if (countdownElement) countdownElement.Object.Active = false;
            return;
        }
        boxName.SetLoc(box.GetBoxName(gameConfig!));
        if (gachaBoxImage) gachaBoxImage.SetImage(box.box!.GetGachaBoxBakedImage(gameConfig!));
        if (countdownElement) countdownElement.Initialise(campaignGachaBoxSystem.GetCountdownEndTime(slot.template));
    }

    void OnCloseClicked()
    {
        pushNotificationHandling.SavePromptedTime();
        Close();
    }

    void OnAllowClicked()
    {
        pushNotificationHandling.SavePromptedTime();
        // This dialog can't run the routine itself, since the routine continues after the dialog has closed.
        coroutineRunner.StartCoroutine(pushNotificationHandling.AskPermission(showNativeDialog: false));
        Close();
    }
}
