namespace Kestrine.Rules.Shop;

/// <summary>Store purchases of configured shop items that are under way.</summary>
public sealed class UserShopIAPState
{
    // empty yet: the shop's owner fills these in
    public void Cmd_SanitisePendingIAPs() { }
    public void Cmd_Cheat_ClearAllState() { }
}
