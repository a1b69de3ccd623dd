/**
 * Loads a fresh copy of the metrics module for a simulated device. The module reads window,
 * density and platform once while it is imported, so mocks and spies have to be in place before
 * the `require`, in an isolated registry.
 */
const load = (device: {
  platform: 'ios' | 'android';
  isTablet: boolean;
  window: [number, number];
  density: number;
}) => {
  let metrics: typeof import('./metrics') | undefined;
  jest.isolateModules(() => {
    jest.doMock('@/platform/platformInfo', () => ({
      isIOS: device.platform === 'ios',
      isAndroid: device.platform === 'android',
      isTablet: () => device.isTablet,
    }));
    // Required inside the isolated registry, so the spies sit on the same instance that the
    // metrics module gets.
    const { Dimensions, PixelRatio } = require('react-native');
    const [width, height] = device.window;
    jest.spyOn(Dimensions, 'get').mockReturnValue({ width, height, scale: device.density, fontScale: 1 });
    jest.spyOn(PixelRatio, 'get').mockReturnValue(device.density);
    metrics = require('./metrics');
  });
  return metrics as NonNullable<typeof metrics>;
};

// Third row: 550 × 834 / 810 is 566.3, which snaps to 566.5 at density 2 and then rounds to 567.
test.each([
  [{ platform: 'ios', isTablet: false, window: [390, 844], density: 3 }, [572, 666, 135, 17]],
  [{ platform: 'android', isTablet: false, window: [360, 780], density: 3 }, [526, 612, 123, 16]],
  [{ platform: 'ios', isTablet: true, window: [834, 1194], density: 2 }, [567, 659, 144, 17]],
  // Landscape gives the same sizes as portrait.
  [{ platform: 'android', isTablet: true, window: [1280, 800], density: 2 }, [541, 630, 152, 16]],
] as const)('scales the design sizes for %j', (device, sizes) => {
  const { scaleWidth, scaleHeight, scaleFont } = load({ ...device, window: [...device.window] });
  expect([scaleWidth(550), scaleWidth(640), scaleHeight(130), scaleFont(16)]).toEqual(sizes);
});
