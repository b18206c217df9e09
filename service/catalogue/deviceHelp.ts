/** The ids of the help texts. Devices know the five general ones for pairing by their numbers. */
export enum Help {
  /**
   * Also the fallback in `device` for types without a general pairing text: speed, cadence, and
   * both combined.
   */
  PairSpeedCadence = 6,
  PairHeartRate = 8,
  PairSpeedwatt = 98,
  PairTrainer = 259,
  PairPowerMeter = 263,
  /**
   * From here on, a device reaches a text only through a row in `deviceDetails` that names it.
   * This one replaces the general text for the Stages Bike and the Wattbike.
   */
  PairStudioBike = 300,
  PairPodSensor = 301,
  /**
   * The Use texts go into a row's `bestPracticesId`, the Pair texts into its `pairingHelpId`.
   */
  UseHeartRate = 400,
  UsePowerMeter = 401,
  UseSpeedCadence = 402,
  UseSpeedwatt = 403,
  UseTrainer = 404,
  UseDirectDriveTrainer = 405,
  UseWheelOnTrainer = 406,
  UseSelfCalibratingTrainer = 407,
}

/**
 * Gives one string of HTML without line breaks. The lines go in as they stand, so a literal < or &
 * has to be written as an entity.
 */
const section = (heading: string, tag: 'ol' | 'ul', lines: readonly string[]) =>
  `<h3>${heading}</h3><${tag}>${lines.map((line) => `<li>${line}</li>`).join('')}</${tag}>`;

/**
 * `pairing` adds this as the last step, so the lists of steps below must end just before the
 * search.
 */
const CHOOSE = 'Open Devices, start a search, and choose it from the list.';

/**
 * Puts a device's own steps before the common last one, and its own troubles after the two that
 * concern every device. The pod sensor, with two steps and one trouble, gets three numbered steps
 * and three bullets.
 */
const pairing = (steps: readonly string[], troubles: readonly string[]) =>
  section('Pair it', 'ol', [...steps, CHOOSE]) +
  section('If it does not appear', 'ul', [
    'Close every other training app, and switch off bike computers and watches. Many devices take only one Bluetooth connection.',
    'Remove it from the Bluetooth settings of your phone or tablet. Pair it in Velantor alone.',
    ...troubles,
  ]);

/**
 * Takes the lines one by one and keeps their order, so the advice that matters most for a device
 * can stand first.
 */
const practice = (...lines: string[]) => section('For steady readings', 'ul', lines);

/**
 * Shared by the four pairing texts for sensors that run on a battery. The trainer and the studio
 * bike do without it.
 */
const BATTERY = 'Try a new battery. A weak one still blinks, but its signal hardly reaches the handlebar.';
const ERG = 'In ERG mode, choose a small gear and hold a steady cadence. The trainer finds the watts for you.';
/**
 * Belongs only to trainers that are calibrated. The self-calibrating text leaves it out, as it
 * tells riders that no calibration is needed.
 */
const SPINDOWN = 'Ride for ten minutes before you calibrate: a cold trainer reads differently from a warm one.';
/**
 * Used wherever the tyre drives a roller: for wheel-on trainers and for Speedwatt, whose estimate
 * from wheel speed holds only while the roller's grip stays the same.
 */
const TYRE =
  'Pump the tyre to the same pressure before every ride, and tighten the roller by the same number of turns.';

/**
 * The type does not demand an entry for every member of `Help`, so a new id without a text still
 * compiles. The test of the device help finds it once a device row refers to it. The Speedwatt
 * text is put together without `pairing`, because it is set up under its own heading and not
 * picked from the search list. A key entered twice would keep only the later text.
 */
const TEXTS: ReadonlyMap<Help, string> = new Map([
  [
    Help.PairHeartRate,
    pairing(
      ['Wet the contacts of the strap and put it on. It sleeps until it feels a heartbeat.'],
      [BATTERY, 'If your watch is the sensor, leave it on and turn on the broadcasting of heart rate.'],
    ),
  ],
  [
    Help.PairSpeedCadence,
    pairing(
      ['Turn the cranks and the rear wheel for ten seconds to wake the sensor.'],
      [BATTERY, 'If it uses a magnet, that must pass within 4 mm of the mark on the sensor.'],
    ),
  ],
  [
    Help.PairPowerMeter,
    pairing(
      ['Turn the cranks a few times to wake the power meter.'],
      [BATTERY, 'Of two pedals or cranks, pair the left one. It reports for both.'],
    ),
  ],
  [
    Help.PairTrainer,
    pairing(
      ['Plug the trainer in.', 'Pedal for a few seconds to wake it.'],
      [
        'Unplug it for half a minute, then try again.',
        "Update its firmware with the maker's app, and close that app afterwards.",
      ],
    ),
  ],
  [
    Help.PairStudioBike,
    pairing(
      ['Pedal until the display lights up.', 'Turn on Bluetooth or ANT+ in the settings of the display.'],
      ['Leave the start screen showing. Some bikes send nothing while one of their own programmes runs.'],
    ),
  ],
  [
    Help.PairPodSensor,
    pairing(
      [
        'Check that the magnet sits in the roller and the pod right beside it.',
        'Pedal for ten seconds to wake the pod.',
      ],
      [BATTERY],
    ),
  ],
  [
    Help.PairSpeedwatt,
    '<p>Speedwatt estimates your power from the speed of your rear wheel and the resistance curve of your trainer.</p>' +
      section('Set it up', 'ol', [
        'Pair a speed sensor that sits on the rear wheel.',
        'Choose your kind of trainer and its resistance setting under Speedwatt.',
        'Leave the resistance at that setting, and change the effort with your gears.',
        'Take a Ramp Test, so that your FTP is measured in the same watts.',
      ]) +
      '<p>A power meter or smart trainer that is paired always comes first.</p>',
  ],
  [
    Help.UseHeartRate,
    practice(
      'Wet the contacts. Dry skin gives wild readings in the first minutes.',
      'Take the sensor off the strap after the ride. The battery lasts longer.',
      'Rinse the strap every few rides.',
    ),
  ],
  [
    Help.UsePowerMeter,
    practice(
      'Let the bike reach the temperature of the room, then set the zero offset with your feet off the pedals.',
      "Check the crank length in the maker's app.",
      'Use the same power meter for tests and for workouts.',
    ),
  ],
  [
    Help.UseSpeedCadence,
    practice(
      'Put the speed sensor on the rear wheel. On a trainer the front one stands still.',
      'Enter the circumference of your wheel.',
      'Keep the sensor away from the magnets of the trainer.',
    ),
  ],
  [
    Help.UseSpeedwatt,
    practice(
      TYRE,
      'Keep to one resistance setting.',
      'Your watts may differ from those of a power meter. For training it is enough that they are alike from ride to ride.',
    ),
  ],
  [Help.UseTrainer, practice(ERG, SPINDOWN, 'Let only one app or device control the trainer at a time.')],
  [
    Help.UseDirectDriveTrainer,
    practice(
      ERG,
      SPINDOWN,
      'Calibrate every few weeks, and after moving the trainer.',
      'Keep the chain clean: a dirty one swallows watts before the trainer sees them.',
    ),
  ],
  [Help.UseWheelOnTrainer, practice(TYRE, SPINDOWN, 'Calibrate whenever the pressure or the roller has changed.', ERG)],
  [
    Help.UseSelfCalibratingTrainer,
    practice('This trainer needs no calibration.', ERG, "Keep its firmware current with the maker's app."),
  ],
]);

/**
 * The enum's number becomes the row's id, which is what `pairingHelpId` and `bestPracticesId`
 * point to.
 */
export const helpTexts = [...TEXTS].map(([id, content]) => ({ id, content }));
