namespace Kestrine.Rules.Player;

/// <summary>Who the player is.</summary>
public sealed class UserBasicInfo(MyProfileTO profileTO)
{
    /// <summary>Between a name and the number that tells equal names apart.</summary>
    public const char NameUidSeparator = '#';

    [Inject] readonly IMorvicPlayerData playerData = null!;

    public MyProfileTO RootTO => profileTO;
    public PlayerBasicInfoTO Data { get; } = profileTO.basicInfo ??= new(profileTO.Root);

    public string Clide => playerData.Clide;
    public string Name => profileTO.name;
    public int NameUid => profileTO.nameUid;
    public string UniqueName => GetUniqueName(Name, NameUid);
    public string QlCustomImageKey => Data.qlCustomImageKey;
    public string FacebookAppScopedId => Data.facebookAppScopedId;
    public bool CheatingAllowed => MorvicEnvironment.IsDebug;

    /// <summary>Tells players of the same name apart. Only a server gives them their numbers.</summary>
    public static string GetUniqueName(string name, int nameUid) => nameUid == 0 ? name : $"{name}{NameUidSeparator}{nameUid}";
}
