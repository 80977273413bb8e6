package org.libsdl.app;

public class HIDDeviceManager {}
