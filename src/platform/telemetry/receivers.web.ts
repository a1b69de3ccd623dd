export { recordingReceivers as telemetry } from './recordingReceivers';
