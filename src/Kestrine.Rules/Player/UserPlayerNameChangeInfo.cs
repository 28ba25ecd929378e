/*
 * Stores when the name last changed; the record is created by the first change, and until then the
 * time reads as null.
 */
namespace Kestrine.Rules.Player;

/// <summary>When the player last changed their name.</summary>
public sealed class UserPlayerNameChangeInfo(MyProfileTO profileTO)
{
    [Inject] readonly UserDebugData debugData = null!;

    public DateTime? LastPlayerNameChangedTime => profileTO.playerNameChangeInfo?.lastTimeChanged;

    /// <summary>
    /// The debug time skip is added to the given time before storing.
    /// </summary>
    public void Cmd_SetLastPlayerNameChangedTime(DateTime time) =>
        (profileTO.playerNameChangeInfo ??= new(profileTO.Root)).lastTimeChanged = time + debugData.GetDebugCheatSkipTimespan();
}
