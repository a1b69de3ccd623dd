export interface Orientation {
  /** Locks the screen to portrait. For phones; tablets may rotate. */
  lockUpright(): Promise<void>;
  allowAllButUpsideDown(): Promise<void>;
  isLandscape(): Promise<boolean>;
  onChange(listener: (isLandscape: boolean) => void): () => void;
}
