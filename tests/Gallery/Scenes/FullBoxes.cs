using Gallery.Play;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>
/// The home screen when full boxes prevent the next play: the player taps the play button, and the screen only points at the boxes.
/// </summary>
public class FullBoxes : Home
{
    protected int Done { get; private set; }

    public override float Duration => 4;

    protected override void Prepare(DiContainer session) => HardGateConfig.Close(session);

    public override void Update(float time)
    {
        if (time < 1 + Done * 2) return;
        if (Done++ == 0) SceneObject.FindAll<UIButton>().First(static button => button.Name == "Play").OnTapped();
        else if (Done == 2) foreach (var dialog in SceneObject.FindAll<CampaignBoxesFullHardGateDialog>()) Leave(dialog);
        else foreach (var pass in SceneObject.FindAll<GenericRewardScreen>().Where(static screen => screen.CanClose())) pass.Close();
    }

    protected virtual void Leave(CampaignBoxesFullHardGateDialog dialog) => dialog.Close();
}

/// <summary>Full boxes prevent the next play. The player can buy a hard gate pass, and buys it.</summary>
public sealed class FullBoxesWithPass : FullBoxes
{
    public override float Duration => 7;

    protected override void Prepare(DiContainer session)
    {
        HardGateConfig.Close(session);
        HardGateConfig.SellPass(session);
    }

    protected override void Leave(CampaignBoxesFullHardGateDialog dialog) =>
        dialog.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Buy").OnTapped();
}
