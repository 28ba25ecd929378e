using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Player;

/// <summary>What all commands share that give the player a name.</summary>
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

    /// <summary>Stores what was checked: a number behind the name isn't part of it.</summary>
    public void Cmd_Set(string name)
    {
        profileTO.name = PlayerNamingUtils.GetNameWithoutSearchDivider(name)!;
        events.Dispatch(new NameChangedEvent(profileTO.name));
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    /// <summary>Stores the name, and requests the number that distinguishes it from equal names, which only the server can give.</summary>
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
