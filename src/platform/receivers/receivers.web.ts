export { recordingReceivers as receivers } from './recordingReceivers';
