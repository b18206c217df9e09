// Runs in the page before the application does.

import { ScriptedStick } from '@testing/ant/ScriptedStick';
import { AntTrainer } from '@testing/ant/sensors';

const stick = new ScriptedStick();
const trainer = stick.add(new AntTrainer(4711, { manufacturer: 89, model: 2900 }));
Object.assign(trainer, { power: 237, followsTargets: false });
Object.defineProperty(navigator, 'usb', { value: stick });
