namespace Kestrine.Model.Accounts;

// Inside the namespace, so that its names take precedence over those of Commands.
using Kestrine.Model.Analytics;

public enum AccountAction { UNSPECIFIED, ACCOUNT_BINDING, TRANSITION }

public enum IdentityType { UNSPECIFIED, APPLE_ID, GOOGLE_ID }

/// <summary>A login was bound to an account, or led to another one. Servers report it.</summary>
[Kind(150)]
public partial class AccountUpdate : AnalyticsEventBaseTO
{
    [F(17, Repeated)] public List<Identity> identities;
    [F(18)] public Account? account;
}

[Record]
public partial class Account : ProtoItem
{
    [F(1)] public AccountAction action;
    [F(2)] public string transitionClide;
}

[Record]
public partial class Identity : ProtoItem
{
    [F(1)] public IdentityType type;
    [F(2)] public string identityId;
}
