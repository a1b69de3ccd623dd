export interface Orientation {
  /** Locks phones to portrait. Tablets may rotate freely. */
  lockUpright(): Promise<void>;
  allowAllButUpsideDown(): Promise<void>;
  isLandscape(): Promise<boolean>;
  onChange(listener: (isLandscape: boolean) => void): () => void;
}
