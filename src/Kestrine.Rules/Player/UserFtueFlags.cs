/*
 * Keeps set flags in two places: ordinary ones in the profile's list, per-session ones as ids in a
 * set that lives as long as this object. PerSessionClientOnly decides where IsFlagSet looks and
 * which method may write. SetFlag and ClearFlag turn away per-session flags, SetLocalClientFlag
 * the others; both log an error and change nothing.
 */
namespace Kestrine.Rules.Player;

/// <summary>Flags for what a new player has already seen or done. Some are only kept while the game runs.</summary>
public sealed class UserFtueFlags
{
    readonly FtueConfig ftueConfig;
    readonly HashSet<uint> localFlags = [];

    public UserFtueFlags(MyProfileTO profileTO, GameConfig gameConfig)
    {
        ftueConfig = gameConfig.FtueConfig;
        // A profile without flags starts with the configured ones whose Value is true. From an
        // existing one, null entries are removed, because IsFlagSet and ClearFlag read the id of
        // the entries.
        if (profileTO.ftueFlags == null)
            profileTO.ftueFlags = new(profileTO.Root) { Flags = [.. gameConfig.FtueFlags.Where(flag => flag.Value)] };
        else if (profileTO.ftueFlags.Flags.RemoveAll(flag => flag == null) > 0)
            profileTO.ftueFlags.Flags = profileTO.ftueFlags.Flags;
        Data = profileTO.ftueFlags;
    }

    public FtueFlagsTO Data { get; }
    public List<FtueFlag> Flags => Data.Flags;

    public bool IsFlagSet(FtueFlag? flag) =>
        flag != null && (flag.PerSessionClientOnly ? localFlags.Contains(flag.id) : Flags.Exists(known => known.id == flag.id));

    public bool IsSkipTutorialFlagSet() => IsFlagSet(ftueConfig.ftueSkipped);

    public void SetFlag(FtueFlag? flag)
    {
        // The IsFlagSet test keeps a flag from being listed twice. It runs before IsRefused, so a
        // per-session flag that is already set locally returns without an error.
        if (flag == null || IsFlagSet(flag) || IsRefused(flag, "set")) return;
        Data.Flags = [.. Flags, flag];
    }

    public void ClearFlag(FtueFlag? flag)
    {
        if (flag == null || IsRefused(flag, "clear")) return;
        Data.Flags = [.. Flags.Where(known => known.id != flag.id)];
    }

    public void SetLocalClientFlag(FtueFlag? flag, bool shouldSet)
    {
        if (flag == null) return;
        if (!flag.PerSessionClientOnly)
            Logger.Error(ErrorCodes.FtueSetFlagLocalOnly,
                $"Trying to client-only set flag {flag.idLabel} to {shouldSet}, but PerSessionClientOnlyFlag is not set.");
        else if (shouldSet) localFlags.Add(flag.id);
        else localFlags.Remove(flag.id);
    }

    static bool IsRefused(FtueFlag flag, string verb)
    {
        if (flag.PerSessionClientOnly)
            Logger.Error(ErrorCodes.FtueSetFlagLocalOnly,
                $"Trying to {verb} client only flag {flag.idLabel}. call UserFtueFlags.SetLocalClientFlag().");
        return flag.PerSessionClientOnly;
    }
}
