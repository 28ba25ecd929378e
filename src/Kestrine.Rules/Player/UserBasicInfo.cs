namespace Kestrine.Rules.Player;

/// <summary>The player's name and picture.</summary>
public sealed class UserBasicInfo(MyProfileTO profileTO)
{
    /// <summary>Separates a name from the number that distinguishes players of the same name.</summary>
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

    /// <summary>
    /// Returns the name with the number that distinguishes players of the same name. Only a server assigns these numbers.
    /// </summary>
    public static string GetUniqueName(string name, int nameUid) => nameUid == 0 ? name : $"{name}{NameUidSeparator}{nameUid}";
}
