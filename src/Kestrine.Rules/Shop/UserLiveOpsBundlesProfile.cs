namespace Kestrine.Rules.Shop;

/// <summary>The bundles that the player has seen and bought.</summary>
public sealed class UserLiveOpsBundlesProfile(MyProfileTO profileTO) : BaseSubProfile<LiveOpsBundlesProfileTO>(profileTO)
{
    protected override LiveOpsBundlesProfileTO CreateInitialData(TesselRoot root) => new(root);

    public void Cmd_RunSetForcedShownCheatAudit(Cheat_MorvicAudit audit) { } // empty yet: the shop's owner fills this in
}
