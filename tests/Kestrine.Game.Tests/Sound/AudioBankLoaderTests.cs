using Kestrine.Game.Sound;
using Vantor;
using Vantor.Sound;

namespace Kestrine.Game.Tests.Sound;

public class AudioBankLoaderTests : SoundTest
{
    readonly VantorAsset a = new() { id = "a" };
    readonly List<AudioBankLoadResult> results = [];

    [Fact]
    public void A_bank_stays_as_long_as_anybody_needs_it()
    {
        Banks.LoadBank(a, results.Add);
        Banks.LoadBank(a, results.Add);
        Assert.True(Banks.IsBankLoaded(a));
        FramesUntil(() => results.Count == 2);
        Assert.All(results, result => Assert.True(result.Success));

        results[0].Lease!.Dispose();
        results[0].Lease!.Dispose();
        Assert.True(Banks.IsBankLoaded(a));
        Banks.UnloadBank(a);
        Assert.False(Banks.IsBankLoaded(a));
        results[1].Lease!.Dispose();
    }

    [Fact]
    public void A_bank_that_is_unloaded_while_it_loads_does_not_stay_loaded()
    {
        Banks.LoadBank(a, results.Add);
        Banks.UnloadBank(a);
        Banks.LoadBank(a, results.Add);
        Banks.UnloadBank(a);
        FramesUntil(() => results.Count == 2);
        Assert.All(results, result => Assert.True(result.Success));
        Assert.False(Banks.IsBankLoaded(a));
    }

    [Fact]
    public void A_bank_goes_on_loading_when_the_requesting_routine_is_stopped()
    {
        var asking = Routine.Start(Banks.LoadBankCoroutine(a, results.Add));
        Assert.True(Banks.IsBankLoading(a));
        asking!.Stop();
        FramesUntil(() => !Banks.IsBankLoading(a));
        Assert.True(Assert.Single(results).Success);
    }

    [Fact]
    public void Every_failure_is_reported_and_can_be_tried_again()
    {
        var missing = new VantorAsset { id = "missing" };
        Banks.LoadBank(null, results.Add);
        Assert.Equal(new(AudioBankLoadResultType.InvalidBank, "Null Bank"), results[0]);
        Banks.LoadBank(missing, results.Add);
        FramesUntil(() => results.Count == 2);
        Assert.Equal(new(AudioBankLoadResultType.ErrorLoading, "SoundBank \"missing\" can't be loaded"), results[1]);
        Assert.False(Banks.IsBankLoaded(missing));

        var bank = Assets.Load<SoundBank>("a")!;
        Assert.True(Banks.LoadBankImmediately("logo", bank).Success);
        Assert.Equal("Wwise Result:BankAlreadyLoaded", Banks.LoadBankImmediately("again", bank).Error);
        Banks.UnloadImmediatelyLoadedBank("logo");
        Assert.True(Banks.LoadBankImmediately("again", bank).Success);
    }

    [Fact]
    public void A_new_record_replaces_the_bank_and_old_leases_do_not_touch_it()
    {
        Banks.LoadBank(a, results.Add);
        FramesUntil(() => results.Count == 1);
        Banks.LoadBank(new VantorAsset { id = "a" }, results.Add);
        Banks.LoadBank(a, results.Add);
        FramesUntil(() => results.Count == 3);
        Assert.False(results[1].Success);
        Assert.True(results[2].Success);
        results[0].Lease!.Dispose();
        Assert.True(Banks.IsBankLoaded(a));
        results[2].Lease!.Dispose();
        Assert.False(Banks.IsBankLoaded(a));
    }
}
