namespace Kestrine.Model.Accounts;

// This using is inside the namespace, so that names from Analytics take precedence over those from Commands.
using Kestrine.Model.Analytics;

public enum AccountAction { UNSPECIFIED, ACCOUNT_BINDING, TRANSITION }

public enum IdentityType { UNSPECIFIED, APPLE_ID, GOOGLE_ID }

/// <summary>Reported by servers when a login was bound to an account, or moved to another account.</summary>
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
