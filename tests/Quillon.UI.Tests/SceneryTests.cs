using System.Numerics;
using Quillon.UI.Scenery;
using Quillon.UI.Shading;
using Vantor;
using Vantor.Graphics;
using Vantor.Templates;

namespace Quillon.UI.Tests;

/// <summary>Tests the components that change how scenes look.</summary>
public sealed class SceneryTests : EngineTest
{
    static SceneObject Make(string template) => Template.Parse("scenery", $"<Template id=\"scenery\">{template}</Template>").Instantiate();

    [Fact]
    public void Only_the_fog_of_the_current_lighting_preset_exists()
    {
        var controller = Make("""<LightingPresetController lightingPreset="Night"/>""").Get<LightingPresetController>()!;
        controller.SetPreset();
        controller.LightingPresetDusk();
        controller.LightingPresetNight();
        var fog = Assert.Single(SceneObject.FindAll<FogSettings>());
        Assert.Equal((FogColor.Flat, Color.Black, 2f), (fog.FogCol, fog.SunColor, fog.FogDensity));
    }

    [Fact]
    public void The_layer_for_god_rays_is_drawn_only_by_their_own_camera()
    {
        foreach (var flat in (bool[])[true, false])
        {
            var eye = new SceneObject(flat ? "Map" : "Eye");
            eye.Add<MainCamera>();
            eye.Add<Camera>().Orthographic = flat;
        }
        Assets.Provide("rays", new Material((Shader?)null));
        var light = Make("""<GodLightSource imageEffect="@rays"/>""");
        Engine.Frame();
        var eyes = SceneObject.FindAll<Camera>();
        var second = Assert.Single(eyes, static camera => camera.Name == "God Camera");
        Assert.Equal("Eye", second.Object.Parent!.Name);
        Assert.Equal((2, ~2), (second.LayerMask, second.Object.Parent.Get<Camera>()!.LayerMask));
        light.Active = false;
        Engine.Frame();
        Assert.Equal(-1, SceneObject.FindAll<Camera>().Single(static camera => camera.Name == "Eye").LayerMask);

        // Switching off the god rays mustn't make the camera show a layer that it didn't show before them.
        second.Object.DestroyNow();
        SceneObject.FindAll<Camera>().Single(static camera => camera.Name == "Eye").LayerMask = 5;
        light = Make("""<GodLightSource imageEffect="@rays"/>""");
        Engine.Frame();
        light.Active = false;
        Assert.Equal(5, SceneObject.FindAll<Camera>().Single(static camera => camera.Name == "Eye").LayerMask);
    }

    /// <summary>Rotators may run for hours, since a menu can stay open overnight.</summary>
    [Fact]
    public void The_rotation_of_a_constant_rotator_stays_normalised()
    {
        Time.Step = 1 / 120.0;
        SceneObject[] turning =
        [
            Make("""<ConstantRotator rotationSpeed="0 0 9"/>"""),
            Make("""<ConstantRotator rotationSpeed="0 0 9" rotationSpace="Global"/>"""),
        ];
        for (var i = 0; i < 100_000; i++) Engine.Frame();
        Assert.All(turning, static o => Assert.Equal(1, o.Rotation.Length(), 0.0001f));
    }

    [Fact]
    public void Baking_the_light_repeatedly_gives_the_same_result()
    {
        Make("""<LightProbe ambient="#404040" lightColor="#FFFFFF" towardsLight="0 1 0"/>""");
        Mesh mesh = new();
        mesh.Vertices.AddRange([
            new() { Normal = Vector3.UnitY, Color = new(1, 0.5f, 1, 0.5f) }, new() { Normal = -Vector3.UnitY, Color = Color.White }]);
        var baked = Make("""<MeshRenderer/><LightProbesToVertColour blendMode="multiply"/>""");
        var renderer = baked.Get<MeshRenderer>()!;
        renderer.SharedMesh = mesh;
        var manager = baked.Add<LightProbeToVertColourManager>();
        manager.DoBakeSequence();
        var (up, down) = (renderer.SharedMesh!.Vertices[0].Color, renderer.SharedMesh.Vertices[1].Color);
        Assert.True(up.R > down.R + 0.3f);
        Assert.Equal((up.R / 2, 0.5f), (up.G, up.A));
        manager.DoBakeSequence();
        Assert.Equal(up, renderer.SharedMesh.Vertices[0].Color);
        manager.LinkAll();
        Assert.Same(mesh, renderer.SharedMesh);
    }

    [Fact]
    public void Objects_get_temporary_colliders_while_their_light_is_baked()
    {
        Mesh mesh = new();
        mesh.Vertices.AddRange([new(), new() { Position = new(0, 1, 0) }, new() { Position = new(1, 0, 0) }]);
        mesh.Indices.AddRange([0, 1, 2]);
        var wall = Make("<MeshRenderer/><LightProbesToVertColour/>");
        (wall.Get<MeshRenderer>()!.SharedMesh, wall.LocalPosition, wall.LocalScale) = (mesh, new(10, 0, 8), new(2, 2, 1));
        var manager = new SceneObject("Manager").Add<LightProbeToVertColourManager>();
        manager.AssignColliders();
        Assert.Null(wall.Get<MeshCollider>());
        manager.ListAll();
        manager.AssignColliders();
        manager.AssignColliders();
        Engine.Frame();
        var collider = Assert.Single(wall.GetAll<MeshCollider>());
        Assert.True(collider.IsHitBy(new(new(10.5f, 1.2f, 0), Vector3.UnitZ), out var distance, out var normal));
        Assert.Equal((8, -Vector3.UnitZ), (distance, normal));
        manager.DestroyAssignedColliders();
        Engine.Frame();
        Assert.Null(wall.Get<MeshCollider>());
    }

    [Fact]
    public void Clothes_follow_the_bones_of_their_character()
    {
        Mesh mesh = new()
        {
            Skin = new([Matrix4x4.Identity, Matrix4x4.Identity], [new(0), new(1)], [new("Wide", [default, Vector3.UnitX])]),
        };
        mesh.Vertices.AddRange([new(), new()]);
        SceneObject Skeleton(string name)
        {
            var root = new SceneObject(name);
            _ = new SceneObject("arm", new SceneObject("spine", root));
            return root;
        }
        var (old, wearer) = (Skeleton("old"), Skeleton("wearer"));
        var clothes = new SceneObject("Clothes").Add<SkinnedMeshRenderer>(renderer => (renderer.SharedMesh, renderer.Bones) =
            (mesh, [old.Find("spine/arm"), new SceneObject("tail")]));
        SkinnedMeshCombiner.Combine(clothes, wearer);
        Assert.Equal([wearer.Find("spine/arm"), null], clothes.Bones);
        Assert.Same(wearer, clothes.RootBone);
        Assert.InRange(clothes.GetBlendShapeWeight(0), 0, 1);

        clothes.SetBlendShapeWeight(0, 50);
        wearer.LocalPosition = new(0, 4, 0);
        Engine.Frame();
        // The second vertex has no bone, and stays with the clothes' own object. The blend shape moves it half a unit to the side.
        Assert.Equal(new Bounds(new(0.25f, 2, 0), new(0.5f, 4, 0)), clothes.WorldBounds);
    }

    [Fact]
    public void A_head_turns_within_its_limits_of_speed_and_angle()
    {
        Time.Step = 0.1;
        SceneObject other = new("Other");
        _ = new SceneObject("bn_l_eye", other) { LocalPosition = new(100, 0, 0) };
        var character = new SceneObject("Character");
        var head = new SceneObject("bn_head", character);
        var eye = new SceneObject("bn_l_eye", head);
        _ = new SceneObject("bn_r_eye", head);
        var looking = character.Add<LookAt>();
        Engine.Frame();
        looking.LookAtCharacter(other);
        for (var i = 0; i < 10; i++)
        {
            // Animations set the rotation again in each frame.
            head.LocalRotation = eye.LocalRotation = Quaternion.Identity;
            Engine.Frame();
        }
        // The head turns about a quarter of the way, and the eyes turn further, up to their limit.
        Assert.Equal(21.6f, head.LocalAngles.Y, 1f);
        Assert.Equal(15 + 35 * 0.25f, eye.LocalAngles.Y, 1f);
    }

    [Theory]
    [InlineData(20, 30, 20)]
    [InlineData(50, 30, 30)]
    [InlineData(350, 30, 350)]
    [InlineData(200, 30, 330)]
    public void The_limit_of_a_head_turn_applies_in_both_directions(float angle, float limit, float expected) =>
        Assert.Equal(expected, LookAt.LimitCheck(angle, limit));

    [Fact]
    public void Meshes_of_one_material_are_joined_until_they_grow_too_large()
    {
        Material rock = new((Shader?)null) { Name = "Rock" };
        MeshRenderer[] sources = [.. ((int[])[40_000, 40_000, 20_000]).Select(count =>
        {
            Mesh mesh = new();
            for (var i = 0; i < count; i++) mesh.Vertices.Add(new() { Position = new(0.125f, 0, 0) });
            mesh.Indices.AddRange([0, 1, 2]);
            return new SceneObject("Rock").Add<MeshRenderer>(renderer => (renderer.SharedMesh, renderer.SharedMaterial) = (mesh, rock));
        })];
        var made = MeshCombine.Combine(sources, null, 2).Select(static part => part.Get<MeshRenderer>()!.SharedMesh!).ToArray();
        Assert.Equal([40_000, 60_000], made.Select(static mesh => mesh.Vertices.Count));
        Assert.Equal([0, 1, 2, 40_000, 40_001, 40_002], made[1].Indices.Span.ToArray());
        // A half is rounded to the even digit.
        Assert.Equal(0.12f, made[0].Vertices[0].Position.X);
    }

    [Fact]
    public void An_object_can_be_attached_to_the_camera_and_is_destroyed_if_there_is_none()
    {
        var dust = Make("""<AttachToCamera offset="0 0 3"/>""");
        for (var i = 0; i < 10; i++) Engine.Frame();
        Assert.True(dust.IsDestroyed);

        var eye = new SceneObject("Eye") { LocalPosition = new(5, 0, 0) };
        eye.Add<Camera>();
        eye.Add<MainCamera>();
        dust = Make("""<AttachToCamera offset="0 0 3"/>""");
        for (var i = 0; i < 10; i++) Engine.Frame();
        Assert.Equal(new(5, 0, 3), dust.Position);
    }

    [Fact]
    public void A_render_texture_is_drawn_once_and_assigned_to_its_receivers()
    {
        Assets.Provide("shown", new Material((Shader?)null));
        var mirror = Make("""
            <RenderToTexture x="64" y="32" receivers="#Glass"/>
            <Object name="Eye"><Camera/></Object>
            <Object name="Glass"><MeshRenderer sharedMaterial="@shown"/></Object>
            """);
        Engine.Frame();
        Assert.False(mirror.Active);
        Assert.Equal((64, 32), Assets.Load<Material>("shown")!.MainTexture is { } taken ? (taken.Width, taken.Height) : default);
    }
}
