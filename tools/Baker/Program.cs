/*
 * Checks the arguments and the folder, lets ContentBaker do the work, and prints the plan, then
 * the findings. The exit code is 2 for a wrong call, 1 if a finding is an error, otherwise 0.
 */
using Kestrine.Baker;

// The count is tested first, since args[0] would throw without arguments. A first argument with a
// hyphen, such as --help, shows the usage.
if (args.Length is 0 or > 2 || args[0].StartsWith('-') || args.Length == 2 && args[1] != "--ship")
{
    Console.Error.WriteLine("""
        Checks the authored content and writes the databases that the game loads.

          Baker CONTENT-FOLDER [--ship]

        With --ship, rows that are new get their place in ids.txt: from then on players' saves may hold their numbers.
        New charts and versions get theirs in charts.txt, seasons and events in calendar.txt.
        """);
    return 2;
}
if (!Directory.Exists(Path.Combine(args[0], "config")))
{
    Console.Error.WriteLine($"\"{args[0]}\" is no content folder: there is no config/ in it. From the repository's root, write content");
    return 2;
}
var plan = new List<string>();
var findings = ContentBaker.Bake(args[0], ship: args.Length == 2, plan.Add);
if (plan.Count > 0) Console.WriteLine("Seasons and events of the next weeks:\n  " + string.Join("\n  ", plan));
foreach (var finding in findings)
    Console.WriteLine(finding);
return findings.Any(finding => finding.IsError) ? 1 : 0;
