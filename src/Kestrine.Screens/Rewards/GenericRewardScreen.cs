using Kestrine.Game.Commands;
using Kestrine.Screens.Customisations;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// One thing that the player got, alone in the light. What can be worn can be put on at once; a look of the track is seen on one first.
/// </summary>
public sealed class GenericRewardScreen : UIDialog
{
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] RewardElement rewardElement = null!;
    [Authored] UIButtonText continueButton = null!, equipButton = null!;

    MorvicCmdAudit? equip;
    LiveOpsTrackSkinTemplate? trackSkin;

    [Inject]
    void Listen()
    {
        AddExits(() => CloseThen(null), continueButton);
        equipButton.AddListener(() =>
        {
            if (trackSkin != null) Preview(trackSkin);
            else CloseThen(equip);
        });
    }

    /// <param name="continueLoc">What comes next, when it isn't where the player was.</param>
    public void Setup(BaseRewardTemplate reward, string? continueLoc = null)
    {
        continueButton.SetLoc(continueLoc ?? "open-record-box-continue");
        rewardElement.Setup(reward);
        equip = reward switch
        {
            CallingCardRewardTemplate card => new SetCallingCard_MorvicAudit(reward.Root) { callingCard = card.callingCard },
            ProfileIconRewardTemplate icon => new SetProfileIcon_MorvicAudit(reward.Root) { profileIcon = icon.profileIcon },
            _ => null,
        };
        trackSkin = (reward as TrackSkinRewardTemplate)?.trackSkin;
        equipButton.Object.Active = equip != null || trackSkin != null;
        equipButton.SetLoc(trackSkin != null ? "reward-preview" : "reward-equip");
    }

    /// <summary>It can be put on there. Who has seen it has seen the reward.</summary>
    void Preview(LiveOpsTrackSkinTemplate skin)
    {
        if (CanClose())
            screenManager!.RequestDialog<TrackSkinPreviewDialog>(
                dialog => dialog.Setup(skin.genreLimits.FirstOrDefault(), skin, () => CloseThen(null)));
    }

    // A second press, while the dialog already closes, does nothing.
    void CloseThen(MorvicCmdAudit? audit)
    {
        if (!CanClose()) return;
        if (audit != null) morvicClient.Execute(audit);
        Close();
    }
}
