export { recordingTelemetry as telemetry } from './recordingTelemetry';
