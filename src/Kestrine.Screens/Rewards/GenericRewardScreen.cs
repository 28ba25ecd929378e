using Kestrine.Game.Commands;

namespace Kestrine.Screens.Rewards;

/// <summary>One thing that the player got, alone in the light. What can be worn can be put on at once.</summary>
public sealed class GenericRewardScreen : UIDialog
{
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] RewardElement rewardElement = null!;
    [Authored] UIButton continueButton = null!;
    [Authored] UIButton equipButton = null!;

    MorvicCmdAudit? equip;

    [Inject]
    void Listen()
    {
        continueButton.AddListener(() => CloseThen(null));
        equipButton.AddListener(() => CloseThen(equip));
    }

    public void Setup(BaseRewardTemplate reward)
    {
        rewardElement.Setup(reward);
        equip = reward switch
        {
            CallingCardRewardTemplate card => new SetCallingCard_MorvicAudit(reward.Root) { callingCard = card.callingCard },
            ProfileIconRewardTemplate icon => new SetProfileIcon_MorvicAudit(reward.Root) { profileIcon = icon.profileIcon },
            TrackSkinRewardTemplate skin => new SetGlobalTrackSkin_MorvicAudit(reward.Root) { trackSkin = skin.trackSkin },
            _ => null,
        };
        equipButton.Object.Active = equip != null;
    }

    // A second press, while the dialog already closes, does nothing.
    void CloseThen(MorvicCmdAudit? audit)
    {
        if (!CanClose()) return;
        if (audit != null) morvicClient.Execute(audit);
        Close();
    }
}
