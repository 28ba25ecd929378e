/*
 * Checks the rules for player names: which are valid, how typed text is cleaned, what a change
 * costs, and what others see of a profile. The constructor sets lengths from 3 to 12, a currency
 * that pays for changes and a cooldown of two days. Names are set either by a plain command or by
 * Rename, which plays both sides of a request and its response.
 */
namespace Kestrine.Rules.Tests.Player;

public class NameTests : RulesTest
{
    readonly CurrencyDefinition changes;

    public NameTests()
    {
        Config.TopOfFunnelConfig.PlayerNaming = new(Root) { MinLength = 3, MaxLength = 12 };
        Config.Currencies = [changes = new(Root) { id = 1, idLabel = "changes" }];
        Config.ShopSettings.PlayerNameChangeSettings = new(Root) { currency = changes, cooldown = TimeSpan.FromDays(2) };
        Config.FeatureFlags.PlayerNameChangesAllowed = new(Root) { matches = [new(Root)] };
    }

    /// <summary>
    /// A hash and the digits after it are ignored, but a second hash counts as a wrong character:
    /// A#b#12 is not merely too short. Annabellarosa has 13 letters, one more than allowed.
    /// </summary>
    [Theory]
    [InlineData("#12", PlayerNamingUtils.ValidState.Invalid_Null)]
    [InlineData("Ann#1234", PlayerNamingUtils.ValidState.Valid)]
    [InlineData("A#b#12", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData("Jo", PlayerNamingUtils.ValidState.Invalid_TooShort)]
    [InlineData("Jo Ann", PlayerNamingUtils.ValidState.Valid)]
    [InlineData("Jo  Ann", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData(" Jo", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData("Jo ", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData("Jo\tAnn", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData("Jo\nAnn", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData("Ёлка", PlayerNamingUtils.ValidState.Valid)]
    [InlineData("Jo🎵", PlayerNamingUtils.ValidState.Invalid_Characters)]
    [InlineData("Annabellarosa", PlayerNamingUtils.ValidState.Invalid_TooLong)]
    public void A_name_may_contain_only_letters_digits_and_single_blanks(string name, PlayerNamingUtils.ValidState state) =>
        Assert.Equal(state, Get<PlayerNamingUtils>().GetValidState(name));

    [Fact]
    public void A_hash_sign_and_everything_after_it_are_removed_from_a_name()
    {
        Do(new SetPlayerName_MorvicAudit(Root) { name = "Ann#<b>x</b>" });
        Assert.Equal("Ann", Profile.name);
        // Nothing is left of this name once the hash is removed, so it is refused.
        Refuses(ErrorCodes.SetNameInvalid, new SetPlayerName_MorvicAudit(Root) { name = "#" });
    }

    [Fact]
    public void A_players_initial_name_is_free_but_each_change_of_name_costs_something()
    {
        Assert.Equal(0, Rename("Ann"));
        Assert.Equal(("Ann", true), (Profile.name, Profile.nameUidNeedsSync));
        Assert.Equal(ErrorCodes.SetNameInvalid, Rename("Ann"));
        // The player has none of the currency yet, so a second name is refused.
        Assert.Equal(ErrorCodes.SetNameInvalid, Rename("Bea"));
        Now += TimeSpan.FromDays(1);
        Profile.currencies = [new(Root) { currency = changes, amount = 1 }];
        Reload();
        // Only one of the two days has passed, yet there is no cooldown, because the initial name
        // doesn't start one.
        Assert.False(Get<PlayerNameChangeSystem>().IsPlayerNameChangeInCooldown());
        Assert.Equal(0, Rename("Bea"));
        Assert.Equal(("Bea", 0), (Profile.name, Profile.currencies[0].amount));
        // The payment leaves nothing behind to be shown to the player.
        Assert.Empty(Profile.transactions!.unseenTransactions);
        // The paid change starts the cooldown, and no time has passed since.
        Assert.Equal(TimeSpan.FromDays(2), Get<PlayerNameChangeSystem>().GetTimeSpanUntilNextNameChangeAvailable());
    }

    [Fact]
    public void Other_players_see_only_the_public_part_of_a_profile()
    {
        Profile.name = "Ann";
        Profile.currencies = [new(Root) { currency = changes, amount = 1 }];
        Profile.emojis = new(Root);
        GetPublicProfile_MorvicRpcReq request = new(Root) { timestamp = Now, clide = "other" };
        MorvicResponseResult? answer = null;
        // The callback must run before GenerateResponse returns, as the answer is read right after
        // it.
        Context.CmdsExecuter.GenerateResponse(Context, request, result => answer = result);
        var response = Assert.IsType<GetPublicProfile_MorvicRpcResp>(answer!.Response);
        Assert.Equal(("", 0, 1234, 1234),
            (response.profile!.name, response.profile.currencies.Count, response.leaderboardInfo!.position,
                response.deluxeLeaderboardInfo!.position));
        Assert.NotNull(response.profile.emojis);
    }

    /// <summary>
    /// Returns 0 for success or the error code. A refused request ends here; otherwise a response
    /// is generated and carried out, and its result replaces that of the request.
    /// </summary>
    int Rename(string name)
    {
        RenamePlayerName_MorvicRpcReq request = new(Root) { timestamp = Now, name = name };
        var result = Context.CmdsExecuter.ExecuteRpcRequest(Context, request);
        if (!result.IsSuccessful) return result.Error;
        Context.CmdsExecuter.GenerateResponse(
            Context, request, answer => result = Context.CmdsExecuter.ExecuteRpcResponse(Context, request, answer.Response!));
        return result.Error;
    }

    /// <summary>A blank may be typed in the middle of a name, but not beside another one.</summary>
    [Theory]
    [InlineData("Ada Love", 3, false)]
    [InlineData("Ada Love", 4, false)]
    [InlineData("Ada Love", 2, true)]
    [InlineData("AB C", 1, true)]
    [InlineData("Ada", 0, false)]
    [InlineData("Ada", 3, true)]
    public void A_blank_cannot_be_typed_beside_another_blank(string name, int at, bool isAllowed)
    {
        // The blank would be inserted before the character at the given index. Index 3 of "Ada
        // Love" is just before the existing blank and 4 just after it, so both fail. A blank at
        // the end is allowed, although a finished name may not end in one, because more may be
        // typed.
        Assert.Equal(isAllowed, PlayerNamingUtils.TestIsValidateNameInputCharacter(name, at, ' '));
        Assert.False(PlayerNamingUtils.TestIsValidateNameInputCharacter(name, at, '\n'));
    }

    /// <summary>
    /// Leading blanks go and double ones shrink to one, but a single blank at the end stays, as it
    /// may while typing.
    /// </summary>
    [Fact]
    public void Spare_blanks_are_removed_from_a_name() =>
        Assert.Equal("Ada Love ", PlayerNamingUtils.RemoveSpareBlanks("  Ada  Love "));
}
