/*
 * Binds each script name to a record of its tags and to whether the script waits. The records hold
 * no functions: their member initialisers call the readers of IArgument, so a record fills itself
 * while it is built from a line's tags. A missing tag yields the default text beside it, which
 * goes through the same conversion as a written value. SetArguments builds the record before Run
 * publishes it, so a value that does not convert throws before anything is sent. Members are read
 * in the order of their declaration, which matters where one uses another.
 */
#pragma once

// Every command of the scripts, each below the tags that it reads.

#include "scenario/script/command.h"

namespace Quor {

// For commands that read no tags. The line's tags still travel along in the base.
struct DefaultArgument : IArgument {};

/// A shake without a length never holds the script.
struct ShakeArgument : IArgument {
    using IArgument::IArgument;
    float During = ReadSeconds("during", "0");
    // Reads `During`, which therefore has to be declared first. With during="500" and sync="1"
    // this is true and the length 0.5 seconds; with sync="1" alone it is false.
    bool IsSync = During != 0 && ReadFlag("sync");
};

// The message window

struct MesArgument : IArgument {
    // ChackLanguage compares this while the script is parsed, so the default decides whether a
    // line without the tag is played.
    std::string Language = ReadText("lang", CommandConst::DefaultLanguage);
    std::string Text = ReadText("text", CommandConst::Unset);
};
using MesCommand = ScriptCommand<"mes", MesArgument, Flow::Waits>;

struct MesCcArgument : IArgument {
    std::string Chara = ReadText("chara");
    // ReadFlag takes any text but "0" as true, so light="false" gives true as well. A missing tag
    // gives false.
    bool IsLight = ReadFlag("light");
};
using MesCcCommand = ScriptCommand<"mes_cc", MesCcArgument, Flow::GoesOn>;

struct MesShakeArgument : ShakeArgument {
    int Size = ReadInt("size", "1");
};
using MesShake = ScriptCommand<"mes_shake", MesShakeArgument, Flow::GoesOn>;

using MesClearCommand = ScriptCommand<"mes_clear", DefaultArgument, Flow::GoesOn>;
using MesHideCommand = ScriptCommand<"img_hide", DefaultArgument, Flow::GoesOn>;
using MesShowCommand = ScriptCommand<"img_hide", DefaultArgument, Flow::Waits>;

// Characters

struct CharaArgument : IArgument {
    using IArgument::IArgument;
    std::string Chara = ReadText("chara", CommandConst::Unset);
};

struct CharaShowArgument : CharaArgument {
    // Takes an enumerator's name in its exact spelling, such as "left_half", or a number: "2"
    // gives `right`. A word that is neither throws.
    CommandConst::CharacterPosition Position = ReadName<CommandConst::CharacterPosition>("pos", "center");
    // Empty when the tag is missing, so an observer can tell that no pose was named.
    std::string Pose = ReadText("pose");
    std::string Emote = ReadText("emote", "normal");
    std::string Mouth = ReadText("mouth");
};
using CharaShowCommand = ScriptCommand<"chara_show", CharaShowArgument, Flow::Waits>;

struct CharaHideArgument : CharaArgument {};
using CharaHideCommand = ScriptCommand<"chara_hide", CharaHideArgument, Flow::Waits>;

struct CharaPoseArgument : CharaArgument {
    // A missing pose reads as Unset here, not as the empty text that `chara_show` gives.
    std::string Pose = ReadText("pose", CommandConst::Unset);
};
using CharaPoseCommand = ScriptCommand<"chara_pose", CharaPoseArgument, Flow::GoesOn>;

struct CharaEquipArgment : CharaArgument {
    bool IsWeapon = ReadFlag("weapon");
};
using CharaEquipCommand = ScriptCommand<"chara_equip", CharaEquipArgment, Flow::Waits>;

struct CharaEmoteArgment : CharaArgument {
    std::string Emote = ReadText("emote", CommandConst::Unset);
    std::string Mouth = ReadText("mouth");
};
using CharaEmoteCommand = ScriptCommand<"chara_emote", CharaEmoteArgment, Flow::Waits>;

struct CharaManpuArgument : CharaArgument {
    // Unset, the result of a missing tag, is the name at which CharacterRootView::SetEmote hides
    // the emote.
    std::string Manpu = ReadText("manpu", CommandConst::Unset);
};
using CharaManpuCommand = ScriptCommand<"chara_manpu", CharaManpuArgument, Flow::GoesOn>;

struct CharaLightArgument : CharaArgument {
    // Read as a number, so a word such as "true" throws here, where ReadFlag would accept it.
    int Light = ReadInt("light", "1");
};
using CharaLightCommand = ScriptCommand<"chara_light", CharaLightArgument, Flow::GoesOn>;

struct CharaMoveArgument : CharaArgument {
    /// The default names no direction, so the tag is required.
    CommandConst::MoveType MoveType = ReadName<CommandConst::MoveType>("move", "L2R");
    // Holds seconds, not a rate: the default "1000" becomes 1.
    float Speed = ReadSeconds("speed", "1000");
    std::string Pose = ReadText("pose");
    std::string Emote = ReadText("emote", "normal");
};
using CharaMoveCommand = ScriptCommand<"chara_linemove", CharaMoveArgument, Flow::Waits>;

// The stage

struct BgShowArgument : IArgument {
    std::string BgKeyName = ReadText("bg", CommandConst::Unset);
    /// Seconds.
    float FadeTime = ReadFloat("fade", "-1");
};
using BgShowCommand = ScriptCommand<"bg_show", BgShowArgument, Flow::GoesOn>;
using BgHideCommand = ScriptCommand<"bg_hide", DefaultArgument, Flow::GoesOn>;

struct BgNameShowArgument : IArgument {
    // ChackLanguage looks only at `mes` lines, so these are played whatever their language. The
    // comparison is left to the observer.
    std::string Language = ReadText("lang", CommandConst::DefaultLanguage);
    std::string Text = ReadText("text");
};
using BgNameShowCommand = ScriptCommand<"bg_name_show", BgNameShowArgument, Flow::GoesOn>;

// The command waits whatever `IsSync` says, so something has to call NextCommand even after a
// shake that is not in sync.
struct EffectShakeArgument : ShakeArgument {
    float Intensity = ReadFloat("intensity", "1");
    int Range = ReadInt("range", "0");
};
using EffectShakeCommand = ScriptCommand<"effect_shake", EffectShakeArgument, Flow::Waits>;

struct BlindShowArgument : IArgument {
    int View = ReadInt("view", "0");
    // The conversion applies to the default too: "-1" becomes -0.001, not -1. A check for a
    // missing time has to test for less than zero.
    float FadeTime = ReadSeconds("fade", "-1");
    std::string Color = ReadText("color", "0");
};
using BlindShowCommand = ScriptCommand<"blind_show", BlindShowArgument, Flow::Waits>;

struct BlindHideArgument : IArgument {
    float FadeTime = ReadSeconds("fade", "-1");
};
using BlindHideCommand = ScriptCommand<"blind_hide", BlindHideArgument, Flow::Waits>;

// Sound. These fades are written in seconds.

struct SoundArgument : IArgument {
    using IArgument::IArgument;
    int Id = ReadInt("id", "-1");
};

struct SePlayArgument : SoundArgument {
    bool IsLoop = ReadFlag("loop");
    // The play loop never reads this and goes on at once. Waiting for the sound is up to the
    // observer.
    bool IsSync = ReadFlag("sync");
};
using SePlayCommand = ScriptCommand<"se_play", SePlayArgument, Flow::GoesOn>;

struct SeStopArgument : SoundArgument {
    // ReadFloat leaves the number as it stands: fade="2" means two seconds here, while
    // `blind_show` needs "2000" for the same length.
    float Fade = ReadFloat("fade", "1");
};
using SeStopCommand = ScriptCommand<"se_stop", SeStopArgument, Flow::GoesOn>;

struct BgmPlayArgument : SoundArgument {
    bool IsLoop = ReadFlag("loop");
    float Xfade = ReadFloat("fade", "1");
};
using BgmPlayCommand = ScriptCommand<"bgm_play", BgmPlayArgument, Flow::GoesOn>;

struct BgmStopArgument : IArgument {
    float Fade = ReadFloat("fade", "1");
};
using BgmStopCommand = ScriptCommand<"bgm_stop", BgmStopArgument, Flow::GoesOn>;

struct VoiceArgument : SoundArgument {
    bool IsSync = ReadFlag("sync");
};
using VoiceCommand = ScriptCommand<"voice", VoiceArgument, Flow::GoesOn>;

// Flow

struct WaitArgument : IArgument {
    // time="1500" gives 1.5 seconds. The play loop keeps no time itself and waits until
    // NextCommand or Exit is called.
    float Time = ReadSeconds("time", "1");
};
using WaitCommand = ScriptCommand<"wait", WaitArgument, Flow::Waits>;

struct SkipEnableArgument : IArgument {
    bool IsSet = ReadFlag("set");
};
using SkipEnableCommand = ScriptCommand<"skip_enable", SkipEnableArgument, Flow::GoesOn>;

struct JumpArgument : IArgument {
    std::string Label = ReadText("label");
};
/// Not registered, so its lines are dropped.
using GotoCommand = ScriptCommand<"goto", JumpArgument, Flow::GoesOn>;

// Guidance. Nothing listens to these: the tutorial draws its own masks and arrows.

struct GuideArgument : IArgument {
    using IArgument::IArgument;
    // Only the exact word "true" shows the guide, so show="1" hides it. A missing tag shows it.
    bool IsShow = ReadText("show", "true") == "true";
};

struct TMaskArgument : GuideArgument {
    std::string Target = ReadText("target");
    std::string Sub = ReadText("sub");
    std::string Language = ReadText("lang", CommandConst::DefaultLanguage);
    std::string Text = ReadText("text");
    // Takes numbers only: "1" gives `Top`, "99" falls back to `Center`, and a word throws.
    CommandConst::Direction Dir = ReadNumber<CommandConst::Direction>("dir");
    // Tested against the word "false", unlike ReadFlag, so click="0" counts as true.
    bool IsClick = ReadText("click", "false") != "false";
    int MaskColor = ReadInt("mask_color", "0");
};
using TMaskCommand = ScriptCommand<"t_mask", TMaskArgument, Flow::Waits>;

struct TFingerArgument : GuideArgument {
    std::string Target = ReadText("target");
    std::string Sub = ReadText("sub");
    // A missing tag reads as 0, which is `Bottom`.
    CommandConst::FingerDir Dir = ReadNumber<CommandConst::FingerDir>("dir");
};
using TFingerCommand = ScriptCommand<"t_finger", TFingerArgument, Flow::Waits>;

struct TImageArgument : GuideArgument {
    int Id = ReadInt("id", "-1");
    CommandConst::Direction Dir = ReadNumber<CommandConst::Direction>("dir");
};
using TImageCommand = ScriptCommand<"t_image", TImageArgument, Flow::Waits>;

struct TSaveArgument : IArgument {
    int Sequence = ReadInt("sequence", "0");
};
using TSaveCommand = ScriptCommand<"t_save", TSaveArgument, Flow::GoesOn>;

} // namespace Quor
