using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Player;

/// <summary>Code that the commands for setting the player's name share.</summary>
sealed class PlayerNames(MyProfileTO profileTO)
{
    [Inject] readonly PlayerNamingUtils namingUtils = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;

    public MorvicResult Check(string? name)
    {
        var state = namingUtils.GetValidState(name);
        if (state == PlayerNamingUtils.ValidState.Valid) return MorvicResult.SuccessfulResult;
        var firstIsValid = !string.IsNullOrEmpty(name) && PlayerNamingUtils.IsValidNameCharacter(name[0]);
        return MorvicResult.CreateFail(
            ErrorCodes.SetNameInvalid, $"Name is not valid: {name}, FailState: {state}, FirstCharIsValid: {firstIsValid}");
    }

    /// <summary>Stores a name that was checked before, without the number that distinguishes players with the same name.</summary>
    public void Cmd_Set(string name)
    {
        profileTO.name = PlayerNamingUtils.GetNameWithoutSearchDivider(name)!;
        events.Dispatch(new NameChangedEvent(profileTO.name));
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    /// <summary>Stores the name, and requests the number by which the server distinguishes players with the same name.</summary>
    public void Cmd_SetAndSync(string name)
    {
        profileTO.nameUidNeedsSync = true;
        Cmd_Set(name);
    }

    public void TrackRefused()
    {
        if (analytics.Enabled) analytics.Track(new MorvicAnalyticEvent(AppViewEvent).Add(app_funnel_page, "failed_profanity_check"));
    }
}
